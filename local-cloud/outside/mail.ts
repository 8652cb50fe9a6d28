import { markup, OutsideRoutes, page } from './page.ts';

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
    return page('Mail', mails.length ? markup`${mails.reverse()}` : none);
  },
};
