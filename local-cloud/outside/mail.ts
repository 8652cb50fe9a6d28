import { markup, OutsideRoutes, page } from './page.ts';

/** A link opens in a browser, not in the played phone, where every start leads home. */
const openInBrowser = markup`<script>
  for (const link of document.querySelectorAll('article a')) {
    link.addEventListener('click', (event) => {
      event.preventDefault();
      const tab = open();
      tab.sessionStorage.setItem('simulatedPhone', 'none');
      tab.location = link.href;
    });
  }
</script>`;

/** One inbox for every address: without it nobody could verify an address, accept an invitation or reset a password. */
export const mailRoutes: OutsideRoutes = {
  'GET mail': ({ persons }) => {
    const mails = persons.mails.map(
      ({ to, subject, links }) => markup`
        <article>
          <h2>${subject}</h2>
          <p>To ${to}</p>
          ${links.map((link) => markup`<p><a href="${link}">Open the link</a></p>`)}
        </article>`,
    );
    const none = markup`<p>The cloud has sent no mail since it was started.</p>`;
    return page('Mail', mails.length ? markup`${mails.reverse()}${openInBrowser}` : none);
  },
};
