import { inject, Pipe, PipeTransform } from '@angular/core';
import { SignalStrength, SignalStrengthLevel } from '../../core/util/numbers';
import { parseIntSafe } from '../../core/util/values';
import { AssetPathService, AssetType } from '../icons/asset-path.service';

const barsOfLevel: Partial<Record<string, number>> = {
  [SignalStrengthLevel.VERY_STRONG]: 5,
  [SignalStrengthLevel.STRONG]: 4,
  [SignalStrengthLevel.WEAK]: 3,
  [SignalStrengthLevel.POOR]: 2,
  [SignalStrengthLevel.VERY_POOR]: 1,
};

/** The picture of a signal strength, given in percent, in dBm or as a level. */
@Pipe({ name: 'rssiIconAssetPath' })
export class RssiIconAssetPathPipe implements PipeTransform {
  private readonly assets = inject(AssetPathService);

  transform(value: unknown, valueIsLevel = false): string {
    const strength = parseIntSafe(value);
    const level = valueIsLevel ? SignalStrength.sanitizeLevel(strength) : SignalStrength.getLevel(strength);
    return this.assets.getAbsolutePath(AssetType.img, `signal-strengths/64_${barsOfLevel[String(level)] ?? 0}bars.png`);
  }
}
