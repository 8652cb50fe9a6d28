/*
 * Starts an Angular app that shows a single Ionic button, with a router that knows no routes, so a
 * bundle of it holds little beyond the frameworks. Capacitor's core is imported for its side
 * effects alone, as nothing here uses a name from it.
 */
import '@capacitor/core';
import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { provideIonicAngular } from '@ionic/angular/provide';

@Component({
  selector: 'app-root',
  template: '<ion-app><ion-content><ion-button>Empty</ion-button></ion-content></ion-app>',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonApp, IonButton, IonContent],
})
class EmptyPage {}

bootstrapApplication(EmptyPage, {
  providers: [provideZonelessChangeDetection(), provideRouter([]), provideIonicAngular({ mode: 'ios' })],
});
