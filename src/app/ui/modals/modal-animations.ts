/*
 * Builds the enter and leave animations of a drop-down modal from one set of values. Both run the
 * same slide with the two states swapped, so a change to the configuration affects opening and
 * closing alike.
 */
import type { Animation } from '@ionic/angular';
import { createAnimation } from '@ionic/core/components';

/** The drop-down waits above the top edge and slides into place. */
export const modalAnimationConfig = {
  duration: 400,
  easing: 'cubic-bezier(0.36,0.66,0.04,1)',
  backdropOpacity: { hidden: 0.01, shown: 0.6 },
  hidden: { opacity: '0', transform: 'translateY(-100%)' },
  shown: { opacity: '1', transform: 'translateY(0%)' },
};

type State = 'hidden' | 'shown';
const classOf: Record<State, string> = { hidden: 'hide-modal', shown: 'show-modal' };

function slide(modal: HTMLElement, from: State, to: State): Animation {
  // What is left in `styles` is just `hidden` and `shown`, so it can be indexed by state. On
  // entering, the backdrop goes from 0.01 to 0.6, and on leaving from 0.6 back to 0.01.
  const { duration, easing, backdropOpacity, ...styles } = modalAnimationConfig;
  const part = (selector: string) => createAnimation().addElement(modal.shadowRoot!.querySelector(selector)!);
  const backdrop = part('ion-backdrop').fromTo('opacity', backdropOpacity[from], backdropOpacity[to]);
  // The end styles are written out afterwards, so the wrapper keeps them when the animation is
  // over.
  const content = part('.modal-wrapper')
    .beforeRemoveClass(classOf[from])
    .beforeAddClass(classOf[to])
    .beforeStyles(styles[from])
    .fromTo('opacity', styles[from].opacity, styles[to].opacity)
    .fromTo('transform', styles[from].transform, styles[to].transform)
    .afterStyles(styles[to]);
  return createAnimation()
    .addElement(modal)
    .beforeRemoveClass(classOf[from])
    .beforeAddClass(classOf[to])
    .easing(easing)
    .duration(duration)
    .addAnimation([backdrop, content]);
}

export const modalEnterAnimation = (modal: HTMLElement): Animation => slide(modal, 'hidden', 'shown');
export const modalLeaveAnimation = (modal: HTMLElement): Animation => slide(modal, 'shown', 'hidden');
