/*
 * Plays sequences of opening, covering and deleting against a minimal page and counts how often it
 * asks the session to replace the lost home. The session is a plain object with just the members
 * that the base class reads, and its `changes` subject delivers synchronously, so the count is
 * final when the loop ends.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { AppSessionService } from '../../session/app-session.service';
import { ResidencePageBase } from './residence-page-base';

/**
 * The base class is an abstract directive, so a concrete component is needed to create it.
 */
@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class SettingsPage extends ResidencePageBase {}

describe('settings of a home that is deleted', () => {
  it.each([
    ['end while they are on screen', ['open', 'delete'], 1],
    ['stay while another page covers them', ['open', 'cover', 'delete'], 0],
    ['end once they are uncovered', ['open', 'cover', 'delete', 'open'], 1],
    ['end when the home goes on the way to them', ['delete', 'open'], 1],
    ['end once, though they are entered again meanwhile', ['open', 'delete', 'open'], 1],
  ])('%s', (_, steps, ends) => {
    // Home 1 is never deleted. It keeps `isEmpty` false, without which entering the page would not
    // end it.
    const homes = new Set([1, 2]);
    const changes = new Subject<{ action: string; keys: number[] }>();
    const replaceLostResidence = vi.fn(() => Promise.resolve());
    const residences = { changes, isEmpty: () => !homes.size, has: (id: number) => homes.has(id) };
    const session = { didBootstrap: true, residences, replaceLostResidence };
    TestBed.configureTestingModule({ providers: [{ provide: AppSessionService, useValue: session }] });
    let page: HTMLElement | undefined;
    for (const step of steps) {
      if (step === 'delete') {
        homes.delete(2);
        changes.next({ action: 'deleted', keys: [2] });
        continue;
      }
      // The page is made at the first step other than a deletion. In "delete, open" it therefore
      // subscribes too late to hear the event, and only the check on entering can notice the loss.
      if (!page) {
        const fixture = TestBed.createComponent(SettingsPage);
        fixture.componentRef.setInput('residenceId', '2');
        page = fixture.nativeElement as HTMLElement;
      }
      // Stands in for the class that Ionic puts on a covered page. Opening takes it off again
      // before the enter event is sent.
      page.classList.toggle('ion-page-hidden', step === 'cover');
      if (step === 'open') page.dispatchEvent(new CustomEvent('ionViewWillEnter'));
    }
    expect(replaceLostResidence).toHaveBeenCalledTimes(ends);
  });
});
