import { serverNow } from '@/service/utils/serverNow';
import { replyCode } from '@/service/utils/unknownValues';

import { type OssMapping, type OssToken, readOssToken, storageApi } from './objectStorage';
import { uploadError } from './uploadErrors';

const NO_TOKEN = '获取 OSS 配置失败';
const LONGEST_ANSWER = 200;

async function requestToken(): Promise<OssToken> {
  const reply = await storageApi.getOssToken();
  const code = replyCode(reply?.code);
  if (code !== 0 && code !== 200) throw uploadError(reply?.message || NO_TOKEN, undefined, !reply?.message);
  const token = readOssToken(reply.data);
  if (!token) throw uploadError(NO_TOKEN);
  return token;
}

/** Keeps a token until its deadline. Uploads that start together share one request; a failed one is forgotten. */
export function createTokenSource() {
  let token: OssToken | undefined;
  let request: Promise<OssToken> | undefined;
  return async () => {
    if (token && token.ddl > serverNow()) return token;
    request ??= requestToken().finally(() => (request = undefined));
    return (token = await request);
  };
}

export function destinationOf(token: OssToken, mappingKey: string): OssMapping {
  const mapping = token.mappings[mappingKey];
  if (!mapping) throw uploadError(`OSS mapping "${mappingKey}" 不存在`);
  return mapping;
}

/** Cut short: the storage's answer can repeat the security token, and errors are logged. */
export const describeRefusal = (status: number, answer?: string) =>
  `${status} ${(answer ?? '').slice(0, LONGEST_ANSWER)}`;
