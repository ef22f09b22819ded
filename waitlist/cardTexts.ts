// What the front of the card says, and the toasts around it.

const en = {
  sectionTitle: 'VELTA PRO',
  defaultTitle: 'Investment team in one agent.',
  defaultSubtitle:
    'Research, trading and risk teams used to be something only large funds could afford. Now they all come with Velta Pro.',
  registeredTitle: 'Your spot is registered.',
  registeredSubtitle:
    "We'll email you the moment Velta Pro goes live — and your 14-day free trial will be waiting for you.",
  joinCta: 'JOIN WAITLIST',
  joinCtaSub: 'Claim 14 days free',
  joinBadge: 'Limited to 1,000',
  joinNote: 'First 1,000 get 14 days of Velta Pro free.',
  joinedCta: 'You are in!',
  alreadyRegisteredToast: 'Your spot is registered.',
  successToast: 'You are in!',
  submitErrorToast: 'Something went wrong. Please try again.',
  phoneRegionTitle: 'Phone region',
  benefits: [
    { key: 'data', title: 'Institutional Data' },
    { key: 'monitoring', title: '24h Monitoring' },
    { key: 'strategies', title: '10k+ Strategies' },
    { key: 'risk', title: 'Active Risk' },
  ],
};

/**
 * Taken from the English object, so a key added there must be added to every other language before
 * the code compiles. The check stops at the shape: strings are widened and `benefits` is a plain
 * array, so a misspelt `key`, a missing benefit or a different order still compiles.
 */
export type CardTexts = typeof en;

/**
 * The order of `benefits` counts in each language, because the grid on the back picks the icon by
 * position and not by `key`. Moving the risk entry to the front here would put the first icon
 * beside it in this language alone. The strategies figure is the same as in English: 1w stands for
 * one 万, which is 10,000.
 */
const zhHans: CardTexts = {
  sectionTitle: 'VELTA PRO',
  defaultTitle: '解锁你的专属投资团队',
  defaultSubtitle: '过去，只有大型基金拥有研究员、交易员与风控团队的配置；现在，你只需打开 Velta Pro，即可全部享有',
  registeredTitle: '预约已登记',
  registeredSubtitle: 'Velta Pro 上线时我们会发邮件通知你，你的 14 天免费试用资格也会一并保留。',
  joinCta: '排队抢先体验',
  joinCtaSub: '领取 14 天免费试用',
  joinBadge: '限前 1,000 名',
  joinNote: '前 1,000 名可获得 Velta Pro 14 天免费试用资格',
  joinedCta: '已预约',
  alreadyRegisteredToast: '你已完成预约',
  successToast: '预约成功',
  submitErrorToast: '提交失败，请重试',
  phoneRegionTitle: '区号',
  benefits: [
    { key: 'data', title: '机构级投研数据' },
    { key: 'monitoring', title: '24h 自动盯盘' },
    { key: 'strategies', title: '1w+ 交易策略' },
    { key: 'risk', title: '主动风控策略' },
  ],
};

/**
 * Written out by itself and not derived from the simplified texts, since the wording differs as
 * well as the characters: the phone region is 區碼 here and 区号 there, and the launch mail is 寄信
 * against 发邮件. A change to one Chinese version has to be carried over to the other by hand.
 */
const zhHant: CardTexts = {
  sectionTitle: 'VELTA PRO',
  defaultTitle: '解鎖你的專屬投資團隊',
  defaultSubtitle: '過去，只有大型基金擁有研究員、交易員與風控團隊的配置；現在，你只需打開 Velta Pro，即可全部享有',
  registeredTitle: '預約已登記',
  registeredSubtitle: 'Velta Pro 上線時我們會寄信通知你，你的 14 天免費試用資格也會一併保留。',
  joinCta: '排隊搶先體驗',
  joinCtaSub: '領取 14 天免費試用',
  joinBadge: '限前 1,000 名',
  joinNote: '前 1,000 名可獲得 Velta Pro 14 天免費試用資格',
  joinedCta: '已預約',
  alreadyRegisteredToast: '你已完成預約',
  successToast: '預約成功',
  submitErrorToast: '提交失敗，請重試',
  phoneRegionTitle: '區碼',
  benefits: [
    { key: 'data', title: '機構級投研數據' },
    { key: 'monitoring', title: '24h 自動盯盤' },
    { key: 'strategies', title: '1w+ 交易策略' },
    { key: 'risk', title: '主動風控策略' },
  ],
};

/**
 * The offer is spelled out inside the sentences, here as in the other languages: 1,000 places
 * stand in `joinBadge` and `joinNote`, and 14 days in `registeredSubtitle`, `joinCtaSub` and
 * `joinNote`. No constant feeds them, so a changed offer means editing each of these texts in all
 * five languages.
 */
const es: CardTexts = {
  sectionTitle: 'VELTA PRO',
  defaultTitle: 'Equipo de inversión en un solo agente.',
  defaultSubtitle:
    'Antes, solo los grandes fondos tenían investigación, trading y riesgo. Ahora todo viene con Velta Pro.',
  registeredTitle: 'Tu lugar está reservado.',
  registeredSubtitle:
    'Te avisaremos por email cuando Velta Pro se lance, y tu prueba gratis de 14 días te estará esperando.',
  joinCta: 'UNIRME A LA LISTA',
  joinCtaSub: '14 días gratis',
  joinBadge: 'Solo 1,000',
  joinNote: 'Los primeros 1,000 obtienen 14 días de Velta Pro gratis.',
  joinedCta: '¡Ya estás dentro!',
  alreadyRegisteredToast: 'Tu lugar ya está reservado.',
  successToast: '¡Ya estás dentro!',
  submitErrorToast: 'Algo salió mal. Inténtalo de nuevo.',
  phoneRegionTitle: 'Región del teléfono',
  benefits: [
    { key: 'data', title: 'Datos institucionales' },
    { key: 'monitoring', title: 'Monitoreo 24h' },
    { key: 'strategies', title: '+10k estrategias' },
    { key: 'risk', title: 'Riesgo activo' },
  ],
};

/**
 * The figure 1만+ equals the English 10k+, as 만 counts ten thousands. `joinedCta` and
 * `successToast` hold the same words but stay separate keys, so the button and the toast can be
 * worded apart.
 */
const ko: CardTexts = {
  sectionTitle: 'VELTA PRO',
  defaultTitle: '하나의 에이전트에 담긴 투자팀.',
  defaultSubtitle: '리서치·트레이딩·리스크 팀은 대형 펀드만의 특권이었죠. 이제 Velta Pro에서 모두 누릴 수 있습니다.',
  registeredTitle: '대기 신청이 완료되었습니다.',
  registeredSubtitle: 'Velta Pro 출시 시 이메일로 알려드리며, 14일 무료 체험 자격도 함께 준비됩니다.',
  joinCta: '대기 신청하기',
  joinCtaSub: '14일 무료 체험',
  joinBadge: '선착순 1,000명',
  joinNote: '선착순 1,000명은 Velta Pro 14일 무료 체험을 받을 수 있습니다.',
  joinedCta: '신청 완료!',
  alreadyRegisteredToast: '이미 대기 신청이 완료되었습니다.',
  successToast: '신청 완료!',
  submitErrorToast: '문제가 발생했습니다. 다시 시도해 주세요.',
  phoneRegionTitle: '전화 지역',
  benefits: [
    { key: 'data', title: '기관급 리서치 데이터' },
    { key: 'monitoring', title: '24시간 자동 모니터링' },
    { key: 'strategies', title: '1만+ 거래 전략' },
    { key: 'risk', title: '능동 리스크 관리' },
  ],
};

/**
 * These keys are plain identifiers, not locale tags; `COPY` in copy.ts ties `zhHans` to 'zh-Hans'
 * and adds the form texts.
 */
export const CARD_TEXTS = { en, zhHans, zhHant, es, ko };
