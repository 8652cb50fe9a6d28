/*
 * Lists the connections that the service gives, one row for each, and emits the connection whose
 * row is pressed.
 */
import { ChangeDetectionStrategy, Component, computed, inject, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { Connection } from '../../../integrations/models/connection';
import { HarlundConnectionsService } from '../../../integrations/services/harlund-connections.service';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';

@Component({
  selector: 'app-connections-shortcut-list',
  template: `
    <ion-list class="app-rows">
      @for (connection of connections(); track connection.type) {
        <ion-item button detail (click)="select.emit(connection)">
          <ion-label>{{ connection.name }}</ion-label>
          <app-flex-image slot="end" width="4rem" height="2rem" [src]="connection.imageAssetPath" />
        </ion-item>
      }
    </ion-list>
  `,
  styles: `
    ion-item {
      --background: var(--app-plate);
      --color: var(--app-ink);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent, IonItem, IonLabel, IonList],
})
export class ConnectionsShortcutListComponent {
  private readonly service = inject(HarlundConnectionsService);

  /**
   * Hands over the whole connection as the service gave it, not just its type.
   */
  readonly select = output<Connection>();

  /**
   * Cached after the first read: getAll() runs again only if a signal that it read has changed.
   * The template tracks rows by type, so two connections of one type would share a key.
   */
  protected readonly connections = computed(() => this.service.getAll());
}
