import { createStore } from 'zustand/vanilla';

import { isRecord } from '@/service/utils/unknownValues';

import type { BotMessageBlock, ToolStatus } from '../blocks';
import type { ToolPresentationMode } from '../chatMode';

/** How the service wants one tool to be shown. */
export interface ToolPresentationEntry {
  /** Only false hides the tool. */
  visible?: boolean;
  /** The title for each state of a call. */
  catalog?: Record<ToolStatus, string>;
  /** Consecutive calls with the same key share one row. */
  catalogKey?: string;
  /** Texts that rotate while the tool runs. */
  carousel?: { type: string; items?: string[] };
}

export interface ToolPresentationConfig {
  tools: Record<string, ToolPresentationEntry>;
}

export interface ToolPresentationState {
  config: ToolPresentationConfig | null;
  /** Grows with every other configuration. Whoever keeps what was worked out from one compares it. */
  revision: number;
  loaded: boolean;
  loading: boolean;
  error?: string;
}

export type ToolPresentationFetch = () => Promise<ToolPresentationConfig | null | undefined>;

export interface ToolPresentationOptions {
  mode?: ToolPresentationMode;
  locale?: string;
}

export const toolPresentationStore = createStore<ToolPresentationState>()(() => ({
  config: null,
  revision: 0,
  loaded: false,
  loading: false,
}));
const { getState } = toolPresentationStore;

const usableConfigs = new Map<string, ToolPresentationConfig>();
const runningLoads = new Map<string, Promise<void>>();
/** Only the configuration that was asked for last may be shown. */
let latestKey: string | undefined;
const reportedTools = new Set<string>();

const log = (text: string, ...details: unknown[]) => console.warn(`[toolPresentation] ${text}`, ...details);

function setState(next: Omit<ToolPresentationState, 'revision'>) {
  const { config, revision } = getState();
  toolPresentationStore.setState({ ...next, revision: next.config === config ? revision : revision + 1 }, true);
}

const isUsable = (answer: unknown): answer is ToolPresentationConfig => isRecord(answer) && isRecord(answer.tools);

async function fetchConfig(key: string, fetch: ToolPresentationFetch) {
  let error: string | undefined;
  try {
    const answer = await fetch();
    reportedTools.clear();
    if (isUsable(answer)) {
      usableConfigs.set(key, answer);
    } else {
      error = 'unsupported-or-empty';
      log(
        answer
          ? '返回结构读不懂（tools 不是「toolName → 配置」的对象？）'
          : '接口没有返回配置（data 为空？检查响应是否被 http 客户端拆包）',
        answer,
      );
    }
  } catch (failure) {
    error = failure instanceof Error ? failure.message : String(failure);
    log('请求失败，全部裸展示 toolName', failure);
  }
  if (key !== latestKey) return;
  setState({
    config: usableConfigs.get(key) ?? null,
    loaded: true,
    loading: false,
    ...(error ? { error } : undefined),
  });
}

export function loadToolPresentation(
  fetch: ToolPresentationFetch,
  { mode = 'pro', locale = '' }: ToolPresentationOptions = {},
): Promise<void> {
  const key = `${mode}:${locale}`;
  latestKey = key;
  const running = runningLoads.get(key);
  if (running) return running;

  const known = usableConfigs.get(key);
  if (known) {
    if (known !== getState().config || getState().loading) setState({ config: known, loaded: true, loading: false });
    return Promise.resolve();
  }

  setState({ ...getState(), loading: true });
  const load = fetchConfig(key, fetch).finally(() => runningLoads.delete(key));
  runningLoads.set(key, load);
  return load;
}

/** How a tool is shown; nothing for one that the service does not describe: it goes by its own name. */
export function resolveToolEntry(toolName?: string | null): ToolPresentationEntry | undefined {
  const name = toolName?.trim();
  const tools = getState().config?.tools;
  if (!name || !tools) return undefined;
  if (Object.prototype.hasOwnProperty.call(tools, name)) return tools[name] ?? undefined;
  if (!reportedTools.has(name)) {
    reportedTools.add(name);
    log(`config 里没有该工具，按协议裸展示 toolName: ${name}`);
  }
  return undefined;
}

export const hasProParts = (messages?: readonly BotMessageBlock[] | null) =>
  (messages ?? []).some(({ parts }) => Boolean(parts?.length));
