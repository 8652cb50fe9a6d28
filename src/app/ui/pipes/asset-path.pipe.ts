import { inject, Pipe, PipeTransform } from '@angular/core';
import { AssetPathService } from '../icons/asset-path.service';

/** `'email.svg' | assetPath: 'illustrations'` */
@Pipe({ name: 'assetPath' })
export class AssetPathPipe implements PipeTransform {
  private readonly assets = inject(AssetPathService);

  transform(file: string, assetType: string): string {
    return this.assets.getAbsolutePath(assetType, file);
  }
}
