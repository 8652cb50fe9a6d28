import { ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, switchMap, takeUntil } from 'rxjs';
import { leaveWithHome } from '../../load-center/guards/leave-with-home';

/** Does `leaveWithHome` for a page whenever it shows. Call it in the page's constructor. */
export function leaveWithHomeWhileShown(): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const whileShown = leaveWithHome().pipe(takeUntil(fromEvent(page, 'ionViewWillLeave')));
  fromEvent(page, 'ionViewWillEnter')
    .pipe(
      switchMap(() => whileShown),
      takeUntilDestroyed(),
    )
    .subscribe();
}
