import { computed, Directive, ElementRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { regardless } from '../../core/util/async';
import { parseIntSafe } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';

/** A page about the residence that its address names. Anything but a number there stands for the chosen one. */
@Directive()
export abstract class ResidencePageBase {
  protected readonly session = inject(AppSessionService);

  readonly residenceId = input('');
  protected readonly home = computed(() => parseIntSafe(this.residenceId()) ?? this.session.residenceId);
  /** While this is so the residence may vanish. */
  protected readonly isParting = signal(false);

  constructor() {
    const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const { residences } = this.session;
    const end = () => {
      if (this.isParting()) return;
      this.isParting.set(true);
      void regardless(this.session.replaceLostResidence(this.home()!));
    };
    // The page ends as it does when the chosen one is deleted. While another page covers it, that one stays.
    residences.changes
      .pipe(
        filter(({ action, keys }) => action === 'deleted' && keys.includes(this.home()!)),
        filter(() => !page.classList.contains('ion-page-hidden')),
        takeUntilDestroyed(),
      )
      .subscribe(end);
    // Gone while the page was covered, or on the way to it.
    page.addEventListener('ionViewWillEnter', () => {
      if (this.session.didBootstrap && !residences.isEmpty() && !residences.has(this.home())) end();
    });
  }
}
