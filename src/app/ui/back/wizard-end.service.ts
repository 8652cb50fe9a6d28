import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';

/** Ends wizards, finished or cancelled. From then on the browser's Back passes their steps. */
@Injectable({ providedIn: 'root' })
export class WizardEndService {
  private readonly navigation = inject(NavController);
  /** The present page knows it from before a reload. */
  private ended: number = history.state?.endedWizards ?? 0;

  get endedWizards(): number {
    return this.ended;
  }

  end(): void {
    this.ended++;
  }

  endAt(route: string): Promise<boolean> {
    this.end();
    return this.navigation.navigateBack(route);
  }
}
