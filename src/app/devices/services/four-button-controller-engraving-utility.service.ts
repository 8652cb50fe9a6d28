import { Injectable, signal } from '@angular/core';
import { buildEngravingOrderAddress, IotButtonEngravingText } from '../models/button-engraving';
import { ColorChangeKitType, getColorChangeKitIdFromType } from '../models/color-change-kit';

/** The order of engraved caps that somebody is composing. It is kept nowhere else. */
@Injectable({ providedIn: 'root' })
export class FourButtonControllerEngravingUtility {
  private readonly entries = signal<readonly IotButtonEngravingText[]>([]);
  private readonly kitId = signal(getColorChangeKitIdFromType(ColorChangeKitType.white));

  /** By the buttons' places on the controller. */
  get engravingTextData(): readonly IotButtonEngravingText[] {
    return this.entries();
  }

  set engravingTextData(entries: readonly IotButtonEngravingText[]) {
    this.entries.set([...entries].sort((a, b) => a.number - b.number));
  }

  get hasText(): boolean {
    return this.engravingTextData.some(({ lineOneText, lineTwoText }) => lineOneText || lineTwoText);
  }

  /** The kit chosen last, also for the next order. */
  get colorChangeKitId(): string {
    return this.kitId();
  }

  set colorChangeKitId(id: string) {
    this.kitId.set(id);
  }

  generateEngravingOrderRequest(entries = this.engravingTextData): string {
    return buildEngravingOrderAddress(entries, this.colorChangeKitId);
  }
}
