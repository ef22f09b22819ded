import { type AppEnv, getApiUrl, getVeltaUrl } from '../appEnv';
import type { ApiRequest } from '../requestTypes';

/** The client of one area of the service: each method makes one call and hands back the reply as it came. */
export class BaseApi {
  readonly baseUrl: string;

  constructor(
    env: AppEnv,
    readonly request: ApiRequest,
    useProductBase = false,
  ) {
    this.baseUrl = useProductBase ? getVeltaUrl(env) : getApiUrl(env);
  }
}
