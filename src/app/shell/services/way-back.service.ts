import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  Event,
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationSkipped,
  NavigationStart,
  Router,
} from '@angular/router';
import { merge } from 'rxjs';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';

/** What an entry of the browser's history tells of its page. */
interface HistoryEntry {
  /** The home that was chosen there; -1 once another one has ended the page. */
  home?: number;
  /** How many wizards had ended by then. */
  endedWizards?: number;
}

/** The browser's own account of its history, which older ones don't give. */
const places = (window as { navigation?: { canGoBack: boolean; currentEntry: { index: number } } }).navigation;

/** Marks the pages in the browser's history, so that its Back and Forward can pass those that are over. */
@Injectable({ providedIn: 'root' })
export class WayBackService {
  private readonly router = inject(Router);
  private readonly session = inject(AppSessionService);
  private readonly wizards = inject(WizardEndService);
  private isPassing = false;
  private isForward = false;
  private position = places?.currentEntry.index;
  private readonly homeBefore = (history.state as HistoryEntry | null)?.home;

  constructor() {
    merge(this.session.onAppBootstrap, this.session.onResidenceChange)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.mark());
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => this.follow(event));
  }

  /** The chosen one; until the start knows it, that of the page that was reloaded. */
  get home(): number | undefined {
    return this.session.residenceId ?? this.homeBefore;
  }

  /** Of the page that the browser's buttons are leading to, if they are. */
  get entry(): HistoryEntry | undefined {
    const navigation = this.router.currentNavigation();
    return navigation?.trigger === 'popstate' ? navigation.extras.state : undefined;
  }

  /** A guard's answer for such a page: Back or Forward goes on to the next one, past the present page's own address. */
  pass(): false {
    this.isPassing = true;
    return false;
  }

  endPage(): void {
    this.mark(-1);
  }

  private follow(event: Event): void {
    const position = places?.currentEntry.index;
    if (position !== this.position) this.isForward = position! > this.position!;
    this.position = position;
    if (event instanceof NavigationStart && event.navigationTrigger !== 'popstate') this.isPassing = false;
    if (event instanceof NavigationEnd) {
      this.isPassing = false;
      this.mark();
    }
    // The router has put the present page in the place of the one that it was refused.
    if (event instanceof NavigationCancel && event.code === NavigationCancellationCode.GuardRejected) this.mark();
    if (!this.isPassing) return;
    if (!(event instanceof NavigationCancel || event instanceof NavigationSkipped)) return;
    if (this.isForward) history.forward();
    // Passing pages must not lead out of the app.
    else if (places?.canGoBack !== false) history.back();
  }

  /** The tables keep the home of whoever has signed out. */
  private mark(home = this.session.personId === null ? undefined : this.home): void {
    const entry: HistoryEntry = { home, endedWizards: this.wizards.endedWizards };
    history.replaceState({ ...history.state, ...entry }, '');
  }
}
