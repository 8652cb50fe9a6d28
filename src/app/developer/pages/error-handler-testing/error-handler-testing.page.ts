import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

/** Fails in five ways that nobody catches, to show what the global handler writes for each. */
@Component({
  selector: 'app-error-handler-testing',
  template: `
    <ion-header heading="Error Handler Testing" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <ion-button expand="block" color="app-devtool" (click)="throwGenericError()">Throw generic error</ion-button>
        <ion-button expand="block" color="app-devtool" (click)="throwSpecificError()">Throw specific error</ion-button>
        <ion-button expand="block" color="app-devtool" (click)="throwObject()">Throw object</ion-button>
        <ion-button expand="block" color="app-devtool" (click)="throwFive()">Throw five</ion-button>
        <ion-button expand="block" color="app-devtool" (click)="throwPromiseRejection()"
          >Throw promise rejection</ion-button
        >
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, PageHeaderComponent],
})
export class ErrorHandlerTestingPage {
  protected throwGenericError(): never {
    throw new Error('generic error');
  }

  protected throwSpecificError(): void {
    (globalThis as unknown as { doesNotExist: { member: boolean } }).doesNotExist.member = true;
  }

  protected throwObject(): never {
    throw { errorHandlerObjectTest: true };
  }

  protected throwFive(): never {
    throw 5;
  }

  protected throwPromiseRejection(): void {
    void Promise.reject('test promise rejection');
  }
}
