import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ModelApi } from '../../cloud/model-api';
import { HcsAppApi } from '../../cloud/services';
import { fake } from '../../core/util/fake.testing';
import { DeviceFirmwareMetadataService } from './device-firmware-metadata.service';

describe('DeviceFirmwareMetadataService', () => {
  const _getFirmware = vi.fn();
  let service: DeviceFirmwareMetadataService;

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        { provide: HcsAppApi, useValue: fake<ModelApi<'HcsApp'>>({ _getFirmware }) },
        { provide: HttpClient, useValue: { get: () => of(new ArrayBuffer(3)) } },
      ],
    });
    service = TestBed.inject(DeviceFirmwareMetadataService);
  });
  afterEach(() => vi.useRealTimers());

  it('keeps an answer for ten minutes, and an empty one not at all', async () => {
    for (const reply of [[], [{ version: '1' }], { version: '2' }]) _getFirmware.mockReturnValueOnce(of(reply));
    const versions = [];
    for (const ms of [0, 0, 599_999, 1]) {
      vi.advanceTimersByTime(ms);
      versions.push((await service.getFirmwareMetadataForIotSwitch({ serial: 'A' }))?.version);
    }
    expect(versions).toEqual([undefined, '1', '1', '2']);
  });

  it.each([
    [undefined, 'INVALID_FIRMWARE_METADATA_INSTANCE'],
    [{ size: 3 }, 'INVALID_FIRMWARE_METADATA_ATTRS'],
    [{ fileUrl: 'image', size: 2.5 }, 'INVALID_FIRMWARE_METADATA_ATTRS'],
    [{ fileUrl: 'image', size: 2 }, 'DOWNLOAD_SIZE_MISMATCH'],
  ])('refuses the image of %j', async (metadata, code) => {
    await expect(service.downloadMetadataContent(metadata)).rejects.toThrow(code);
  });
});
