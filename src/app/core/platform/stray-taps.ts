/** The browser has repeated a tap as mouse events within this time (ms) after its begin. */
const echoTime = 1000;

/** Browsers give a touch to the nearest thing that takes one. A slider would jump to a finger beside it. */
export function keepStrayTapsOffSliders(): void {
  let lastStray = -Infinity;
  const sliderOf = ({ target }: Event) => (target as Element).closest('ion-range, [role=slider]');
  const check = (event: TouchEvent) => {
    const box = sliderOf(event)?.getBoundingClientRect();
    if (!box) return;
    const { clientX: x, clientY: y } = event.changedTouches[0];
    if (x >= box.left && x <= box.right && y >= box.top && y <= box.bottom) return;
    lastStray = event.timeStamp;
    event.stopPropagation();
  };
  const checkEcho = (event: MouseEvent) => {
    if (event.timeStamp - lastStray < echoTime && sliderOf(event)) event.stopPropagation();
  };
  document.addEventListener('touchstart', check, { capture: true, passive: true });
  document.addEventListener('mousedown', checkEcho, { capture: true });
}
