/*
 * Forms a menu from inputs and outputs alone: no service is injected and no state kept, so the
 * parent has to pass in the values and act on the taps. Each input has a default, which lets the
 * menu be drawn before the parent has set any of them. The stylesheet is shared with the standard
 * menu, so a change made there for one menu shows in the other too.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonList } from '@ionic/angular/ion-list';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { SecretButtonDirective } from '../../../ui/directives/secret-button.directive';
import { TitleCasePipe } from '../../../ui/pipes/title-case.pipe';
import { SideMenuRowComponent } from './side-menu-row.component';

/** The menu while the app works with the phone's HomeKit homes and nobody is signed in. */
@Component({
  selector: 'app-side-menu-homekit',
  templateUrl: './side-menu-homekit.component.html',
  styleUrl: './side-menu.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonContent,
    IonFooter,
    IonHeader,
    IonList,
    IonTitle,
    IonToolbar,
    SecretButtonDirective,
    SideMenuRowComponent,
    TitleCasePipe,
    TranslatePipe,
  ],
})
export class SideMenuHomekitComponent {
  readonly iconColor = input('app-ocean-darken-40');
  readonly hasUpdatableDevices = input(false);
  readonly updatableDeviceCount = input(0);
  readonly appVersion = input('0.0.0');

  readonly toggleShowView = output<string>();
  readonly signInWithMyHarlund = output<void>();
  readonly secretButtonActivated = output<void>();
}
