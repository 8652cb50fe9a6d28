// Stands in for the captcha service in the browser. An "expire" event on the check box lets its answer run out.
{
  const widgets = [];
  const sizes = { normal: 'width: 304px; height: 78px', compact: 'width: 164px; height: 144px' };

  window.grecaptcha = {
    render(container, { sitekey, size = 'normal', callback, 'expired-callback': expired }) {
      if (!sitekey) throw new Error('Missing required parameters: sitekey');
      const box = Object.assign(document.createElement('input'), { type: 'checkbox' });
      const label = document.createElement('label');
      label.style.cssText = `${sizes[size]}; display: flex; align-items: center; gap: 12px; padding: 12px;
        border-radius: 3px; background: #f9f9f9; color: #000; font: 14px sans-serif`;
      box.style.cssText = 'flex: none; width: 24px; height: 24px';
      label.append(box, "I'm not a robot (stand-in)");
      container.append(label);

      const widget = { box, token: '' };
      // `push` returns the new length, so the first widget gets id 0, which `reset` and
      // `getResponse` also assume when they are given none.
      const id = widgets.push(widget) - 1;
      box.addEventListener('click', (event) => {
        // Once there is an answer, a further click is cancelled: the box stays checked and the
        // callback is not called again until a reset.
        if (widget.token) return event.preventDefault();
        widget.token = crypto.randomUUID();
        callback?.(widget.token);
      });
      box.addEventListener('expire', () => {
        // Resets first, so that the page already finds no answer when it is told.
        window.grecaptcha.reset(id);
        expired?.();
      });
      return id;
    },

    reset(id = 0) {
      widgets[id].token = '';
      widgets[id].box.checked = false;
    },

    getResponse: (id = 0) => widgets[id].token,
  };

  // Comes last, because the function named in the script's `onload` parameter may use `grecaptcha`
  // at once.
  window[new URL(document.currentScript.src).searchParams.get('onload')]?.();
}
