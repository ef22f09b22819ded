import { BaseApi } from './BaseApi';

export class StorageApi extends BaseApi {
  /** The short-lived credentials for uploads to the object storage. */
  getOssToken() {
    return this.request({ method: 'POST', url: `${this.baseUrl}/storage/api/storage/token/oss`, data: {} });
  }
}
