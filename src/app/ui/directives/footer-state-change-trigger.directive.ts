import { Directive, inject, OnDestroy } from '@angular/core';
import { FooterManagerService } from '../web-view/footer-manager.service';

/** Hides the page's bottom bar while this text field has the phone's keyboard up. */
@Directive({
  selector: '[appFooterStateChangeTrigger]',
  host: { '(click)': 'hide()', '(focusin)': 'checkSoon()', '(focusout)': 'restore()' },
})
export class FooterStateChangeTriggerDirective implements OnDestroy {
  private readonly footer = inject(FooterManagerService);
  private hasFocus = false;

  /** The field gives no focus event on a second tap, so the check after the click brings the bar back in a browser. */
  protected hide(): void {
    this.footer.hideFooter();
    void this.footer.hideFooterIfNecessary();
  }

  protected checkSoon(): void {
    this.hasFocus = true;
    void this.footer.hideFooterIfNecessary();
  }

  protected restore(): void {
    this.hasFocus = false;
    this.footer.resetFooterState();
  }

  ngOnDestroy(): void {
    if (this.hasFocus) this.footer.resetFooterState();
  }
}
