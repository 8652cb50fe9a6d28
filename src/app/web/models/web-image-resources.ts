/*
 * Gathers the full addresses of the marketing pictures in one constant, grouped by use, so that
 * pages refer to a key and not to a path. The addresses are put together once, when the module
 * loads, and nothing is fetched here. Several product keys can share one file: replacing QDM01.png
 * changes the picture for QDM05 as well.
 */
import { buildSettings } from '../../../environments/build';

/**
 * The domain comes from the build settings, so another build can point every picture elsewhere.
 * There is no slash at the end; each path below brings its own.
 */
const images = `https://files.${buildSettings.projects.makerDomain}/images`;

/** Marketing pictures in the maker's file store. The file names are placeholders until the maker fills in its own. */
export const webImageResources = {
  badges: {
    worksWithNestBadge: `${images}/badges/works-with-nest.png`,
    worksWithTheGoogleAssistantBadge: `${images}/badges/works-with-google-assistant.png`,
    iftttBlueWordMarkBadge: `${images}/badges/ifttt-blue-word-mark.png`,
    samsungSmartThingsBadge: `${images}/badges/samsung-smartthings.png`,
    worksWithAlexaBadge: `${images}/badges/works-with-alexa.png`,
    worksWithHarlundBadge: `${images}/badges/works-with-harlund.png`,
  },
  // The 1000 W dimmer looks like the 600 W one.
  products: {
    QDM01_LED: `${images}/products/QDM01-led.png`,
    QDM05_LED: `${images}/products/QDM01-led.png`,
    QSW01_LED: `${images}/products/QSW01-led.png`,
    QPD01_LED: `${images}/products/QPD01-led.png`,
    QDM01: `${images}/products/QDM01.png`,
    QDM05: `${images}/products/QDM01.png`,
    QSW01: `${images}/products/QSW01.png`,
    QPS01: `${images}/products/QPS01.png`,
    QPM01: `${images}/products/QPM01.png`,
  },
  logos: {
    augustLogo: `${images}/logos/august.png`,
    nexaraHarlundLogo: `${images}/logos/nexara-harlund.png`,
  },
  collages: {
    worksWithAlexaCollage: `${images}/collages/alexa.jpg`,
    worksWithGoogleCollage: `${images}/collages/google.jpg`,
    smartThingsCollage: `${images}/collages/smartthings.jpg`,
    iftttCollage: `${images}/collages/ifttt.jpg`,
    nestCollage: `${images}/collages/nest.jpg`,
  },
} as const;
