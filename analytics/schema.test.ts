import type { EventProperties } from './delivery/collectorClient';
import { validateVeltaEvent } from './schema';

test.each<[string, EventProperties | undefined, string[]]>([
  ['velta_share_click', undefined, []],
  ['app_first_open', undefined, []],
  ['auth_start', undefined, ['缺少必填属性 auth_method']],
  ['onboarding_step_view', { step_index: 0, step_id: 'experience', total_steps: 5 }, []],
  ['onboarding_step_view', { step_index: 0, step_id: '', total_steps: 5 }, ['缺少必填属性 step_id']],
  ['page_view', { page_id: 'web_stock_detail_aapl', page_type: 'detail', page_path: '/stocks/AAPL' }, []],
  [
    'page_view',
    { page_id: 'nowhere', page_type: null, page_path: '/' },
    ['缺少必填属性 page_type', 'page_id "nowhere" 不在页面字典里'],
  ],
  ['cta_click', { page_id: 'app_home', btn_name: 'btn_voice' }, []],
  [
    'cta_click',
    { page_id: 'app_home', btn_name: 'btn_logout' },
    ['btn_name "btn_logout" 未登记在页面 "app_home" 的核心 CTA 里'],
  ],
  ['auth_gate_view', { gate_target: 'account' }, []],
  [
    'auth_gate_view',
    { gate_target: 'velta_pro_waitlist' },
    ['gate_target=velta_pro_waitlist 时缺少 pro_flow_id', 'gate_target=velta_pro_waitlist 时缺少 placement'],
  ],
  ['query_response', { conversation_id: 'c', turn_index: 0, status: 'success' }, ['turn_index 必须从 1 开始，收到 0']],
  ['query_response', { conversation_id: 'c', turn_index: '0', status: 'success' }, []],
])('%s with %j', (event, properties, messages) => {
  expect(validateVeltaEvent(event, properties)).toEqual(messages.map((message) => ({ event, message })));
});
