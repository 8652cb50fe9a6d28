import '@capacitor/core'; // first: the screen framework asks once which platform it runs on and keeps the answer
import { bootstrapApplication } from '@angular/platform-browser';
import { HardbSocketConnection } from './app/session/real-time/hardb-socket-connection';
import { AppComponent } from './app/shell/app.component';
import { appConfig } from './app/shell/app.config';
import { registerStockIcons } from './app/ui/icons/stock-icons';

HardbSocketConnection.heartbeatTimeoutDuration = 20 * 60 * 1000;
registerStockIcons(); // before the first page: an icon that is drawn earlier stays empty
export const started = bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
