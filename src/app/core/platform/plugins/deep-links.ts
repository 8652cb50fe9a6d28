import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { filter, Observable } from 'rxjs';

export interface DeepLink {
  url: string;
}

/** Some phones report the link that launched the app twice. */
const REPEAT_MS = 1000;

/** The links that open the phone app, the one that launched it first. While it is disabled, links are lost. */
@Injectable({ providedIn: 'root' })
export class DeepLinkPlugin {
  private isEnabled = true;

  async setEnabled(isEnabled: boolean): Promise<void> {
    this.isEnabled = isEnabled;
  }

  onDeepLink(): Observable<DeepLink> {
    const links = new Observable<DeepLink>((observer) => {
      let last = { url: '', time: 0 };
      const emit = (url?: string) => {
        const time = Date.now();
        if (!url || (url === last.url && time - last.time < REPEAT_MS)) return;
        last = { url, time };
        observer.next({ url });
      };
      const listening = App.addListener('appUrlOpen', ({ url }) => emit(url));
      App.getLaunchUrl().then(
        (launch) => emit(launch?.url),
        (error) => observer.error(error),
      );
      return () => void listening.then((listener) => listener.remove());
    });
    return links.pipe(filter(() => this.isEnabled));
  }
}
