/*
 * Keeps the client's settings in private static fields behind setters and getters, so there is no
 * instance to inject and a change reaches whoever asks next. The base address is a signal:
 * computed values and effects that read it follow a change. The other settings are plain fields
 * and have to be read anew.
 */
import { signal } from '@angular/core';

type Placement = 'headers' | 'url';

/** Settings of the cloud client, one set for the whole app. Every request reads them when it is built. */
export class CloudApiSettings {
  private static readonly path = signal('//127.0.0.1:443');
  private static version = 'api';
  private static authPrefix = '';
  private static debug = true;
  /**
   * Filter and where are placed independently of each other; switching one leaves the other as it
   * was.
   */
  private static filterPlacement: Placement = 'headers';
  private static wherePlacement: Placement = 'headers';
  private static secureWebSockets = false;
  private static credentials = false;

  /**
   * Without an argument this sets '/', not the address that the field starts with.
   */
  static setBaseURL(url = '/'): void {
    this.path.set(url);
  }

  static getPath(): string {
    return this.path();
  }

  static setApiVersion(version = 'api'): void {
    this.version = version;
  }

  static getApiVersion(): string {
    return this.version;
  }

  static setAuthPrefix(prefix = ''): void {
    this.authPrefix = prefix;
  }

  static getAuthPrefix(): string {
    return this.authPrefix;
  }

  static setDebugMode(isEnabled: boolean): void {
    this.debug = isEnabled;
  }

  static debuggable(): boolean {
    return this.debug;
  }

  static filterOnUrl(): void {
    this.filterPlacement = 'url';
  }

  static filterOnHeaders(): void {
    this.filterPlacement = 'headers';
  }

  static isHeadersFilteringSet(): boolean {
    return this.filterPlacement === 'headers';
  }

  static whereOnUrl(): void {
    this.wherePlacement = 'url';
  }

  static whereOnHeaders(): void {
    this.wherePlacement = 'headers';
  }

  static isHeadersWhereSet(): boolean {
    return this.wherePlacement === 'headers';
  }

  static setSecureWebSockets(): void {
    this.secureWebSockets = true;
  }

  static unsetSecureWebSockets(): void {
    this.secureWebSockets = false;
  }

  static isSecureWebSocketsSet(): boolean {
    return this.secureWebSockets;
  }

  /**
   * Without an argument this turns the credentials off.
   */
  static setRequestOptionsCredentials(areSent = false): void {
    this.credentials = areSent;
  }

  static getRequestOptionsCredentials(): boolean {
    return this.credentials;
  }
}
