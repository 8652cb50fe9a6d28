/*
 * Walks through the roster list and draws each component under a label taken from its selector.
 * The components are created through one shared injector and get no inputs. The label also decides
 * the box: names matching the pattern get a tall grid box, the others a low one.
 */
import { NgComponentOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, Injector, reflectComponentType } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { rosterComponents } from './roster-components';

/** These take their height from what they cover. */
const fillsItsHolder = /overlay(-content)?$|side-menu|footer-fixed|center-consumption-graph|panel-view/;

/** Every shared component as it looks with no input set. */
@Component({
  selector: 'app-component-roster',
  template: `
    <ion-header heading="Component Roster" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        @for (entry of entries; track entry.label) {
          <h2 class="label">{{ entry.label }}</h2>
          <div class="box" [class.tall]="entry.isTall">
            <ng-container *ngComponentOutlet="entry.component; injector: injector" />
          </div>
        }
      </div>
    </ion-content>
  `,
  styles: `
    .label {
      margin: 0;
      padding: var(--app-space-2) var(--app-gutter);
      font: var(--app-type-row);
      background: var(--app-well);
    }
    /* Holds fixed and absolute children, so that an overlay covers nothing but its own place. */
    .box {
      min-height: 6rem;
      padding: var(--app-space-3) var(--app-gutter);
      contain: layout paint;
    }
    .tall {
      display: grid;
      min-height: 24rem;
    }
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, NgComponentOutlet, PageHeaderComponent],
})
export class ComponentRosterPage {
  /** The back button on show must not answer the header's press as well, or one press would leave two pages. */
  protected readonly injector = Injector.create({ providers: [CustomBackActionService], parent: inject(Injector) });

  /**
   * Worked out once, when the page is created, since the list does not change.
   */
  protected readonly entries = rosterComponents.map((component) => {
    // reflectComponentType() gives null for a class that is not a component, so the list may hold
    // only components. The selector app-activity-radio-select-list becomes
    // activity-radio-select-list. The template tracks entries by this label, so selectors must be
    // unique.
    const label = reflectComponentType(component)!.selector.replace(/^app-/, '');
    // An overlay counts only when the label ends in "overlay" or "overlay-content"; the pattern's
    // other parts match anywhere in it.
    return { component, label, isTall: fillsItsHolder.test(label) };
  });
}
