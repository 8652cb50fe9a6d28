import { inject } from '@angular/core';
import { CanActivateFn } from '@angular/router';
import { WholeDictionary } from '../../ui/language/whole-dictionary';

/** Holds a page back until its texts have arrived. */
export const hasWholeDictionary: CanActivateFn = () =>
  inject(WholeDictionary)
    .whenThere()
    .then(() => true);
