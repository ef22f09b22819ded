import type { Device } from './Device';

const ONLINE = { type: 'wifi', isConnected: true, isInternetReachable: true, details: {} };
const OFFLINE = { type: 'none', isConnected: false, isInternetReachable: false, details: null };

/** The phone's connection. Without it the open calls break off, and new ones find no host. */
export class Radio {
  #connection = new AbortController();

  constructor(private readonly device: Device) {}

  /** Whatever runs over the connection ends with this signal. */
  get lost() {
    return this.#connection.signal;
  }

  get isOn() {
    return !this.lost.aborted;
  }

  state = () => this.device.own(this.isOn ? ONLINE : OFFLINE);

  #tell() {
    this.device.tell('netInfo.networkStatusDidChange', this.state());
  }

  switchOff() {
    this.#connection.abort(new Error('The network has gone'));
    this.#tell();
  }

  switchOn() {
    if (this.isOn) return;
    this.#connection = new AbortController();
    this.#tell();
  }
}
