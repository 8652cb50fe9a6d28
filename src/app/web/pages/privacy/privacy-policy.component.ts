/*
 * Shows the privacy statement from its template, feeding it addresses, legal details and a table
 * of information categories. The component has no inputs, services or state. The host's `lang`
 * marks the text as English for screen readers and hyphenation, whatever language the page around
 * it is in. The letters A to K are typed into the names, so a category put in or moved means
 * relettering by hand.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { legalDetails } from '../../models/legal-details';
import { webSiteAddresses } from '../../web-site-addresses';

/** The categories of California's privacy act, in its order. */
const categories = [
  { name: 'A. Identifiers', examples: 'Name, postal address, email address, account name, network address.' },
  {
    name: 'B. Personal information categories of the California customer records statute',
    examples: 'Name, signature, address, telephone number, financial information.',
  },
  { name: 'C. Protected classification characteristics', examples: 'Age, sex, national origin, disability.' },
  { name: 'D. Commercial information', examples: 'Records of products or services bought or considered.' },
  { name: 'E. Biometric information', examples: 'Fingerprints, faceprints, voiceprints.' },
  {
    name: 'F. Internet or similar network activity',
    examples: 'Browsing history, search history, interaction with a website or an application.',
  },
  { name: 'G. Geolocation data', examples: 'Physical location or movements.' },
  { name: 'H. Sensory data', examples: 'Audio, electronic, visual, thermal or similar information.' },
  { name: 'I. Professional or employment-related information', examples: 'Current or past job history.' },
  {
    name: 'J. Non-public education information',
    examples: 'Grades, transcripts and other records kept by a school.',
    isNotCollected: true,
  },
  {
    name: 'K. Inferences drawn from other personal information',
    examples: 'A profile of preferences, characteristics or behavior.',
  },
];

/** The privacy statement. A legal text: English in every language. */
@Component({
  selector: 'app-privacy-policy',
  templateUrl: './privacy-policy.component.html',
  styleUrl: './privacy-policy.component.scss',
  host: { lang: 'en' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PrivacyPolicyComponent {
  protected readonly addresses = webSiteAddresses;
  protected readonly details = legalDetails;
  /**
   * `isNotCollected` is set on J alone. TypeScript makes it optional on the other entries of the
   * array, so the template can read it from each of them and gets `undefined`, which counts as
   * false.
   */
  protected readonly categories = categories;
}
