import { computed, Directive, inject, input } from '@angular/core';
import { parseIntSafe } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';

/** A page about the residence that its address names. Anything but a number there stands for the chosen one. */
@Directive()
export abstract class ResidencePageBase {
  protected readonly session = inject(AppSessionService);

  readonly residenceId = input('');
  protected readonly home = computed(() => parseIntSafe(this.residenceId()) ?? this.session.residenceId);
}
