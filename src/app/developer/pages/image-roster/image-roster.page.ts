import { ChangeDetectionStrategy, Component, computed, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { imageSourceList } from './image-source-list';

/** The app's pictures, each under its path. */
@Component({
  selector: 'app-image-roster',
  template: `
    <ion-header heading="Image Roster" backRoute="/development/dashboard" />
    <ion-toolbar>
      <ion-searchbar [debounce]="100" (ionInput)="searchText.set($event.detail.value ?? '')" />
    </ion-toolbar>
    <ion-content>
      <div class="page" tabindex="0">
        @for (path of filteredSourcePaths(); track path) {
          <figure>
            <figcaption>{{ path }}</figcaption>
            <app-flex-image height="10vh" [src]="path | assetPath: 'img'" />
          </figure>
        }
      </div>
    </ion-content>
  `,
  styles: `
    figure {
      margin: 0 0 var(--app-space-3);
      /* Pictures are fetched as they come into view. */
      content-visibility: auto;
      contain-intrinsic-height: auto 15vh;
    }
    figcaption {
      margin-bottom: var(--app-space-3);
      padding: var(--app-space-2) var(--app-gutter);
      background: var(--app-well);
      text-align: center;
      overflow-wrap: anywhere;
    }
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent, IonContent, IonSearchbar, IonToolbar, PageHeaderComponent],
})
export class ImageRosterPage {
  protected readonly searchText = signal('');
  protected readonly filteredSourcePaths = computed(() =>
    imageSourceList.filter((path) => path.includes(this.searchText())),
  );
}
