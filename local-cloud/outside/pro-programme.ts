/*
 * Builds a fixed page that names the address to sign in with as an installer.
 */
import { proEmail } from '../demo-home.ts';
import { markup, page } from './page.ts';

export const proProgrammePage = () =>
  page(
    'My Harlund Pro',
    markup`<p>Here installers would apply for the programme. To see the app as one of them, sign in as ${proEmail}.</p>`,
  );
