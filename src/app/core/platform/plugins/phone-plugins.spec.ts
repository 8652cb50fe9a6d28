/*
 * Runs the settings, scanner and biometric code against a fake native side, with the real plugin
 * packages in between. Before each test the shared `Capacitor` object is given plugin headers and
 * a `nativePromise` that leads to the mocks in `native`. A test sets what the phone answers and
 * then checks what the app's own functions make of it.
 */
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { scanWithCamera } from './barcode-scanner';
import { BIOMETRIC_SENSOR } from './biometric-sensor';
import { NativeSettingsTarget } from './phone-access';
import { CapacitorPhoneAccess } from './phone-access.capacitor';

/** The native side of the plugins. */
const native = {
  open: vi.fn(),
  scan: vi.fn(),
  checkBiometry: vi.fn(),
  authenticate: vi.fn(),
  isGoogleBarcodeScannerModuleAvailable: vi.fn(),
  installGoogleBarcodeScannerModule: vi.fn(),
};

beforeEach(() => {
  // `mockReset` also drops answers queued with the `Once` methods, so none is left for the next
  // test.
  Object.values(native).forEach((method) => method.mockReset());
  // The type `promise` makes Capacitor route these methods through `nativePromise`.
  const methods = Object.keys(native).map((name) => ({ name, rtype: 'promise' }));
  // All three plugins are given the whole list of methods, and the plugin's name is ignored. A new
  // mock therefore needs a method name that no other plugin here uses.
  Object.assign(Capacitor, {
    PluginHeaders: ['NativeSettings', 'BarcodeScanner', 'BiometricAuthNative'].map((name) => ({ name, methods })),
    nativePromise: (_plugin: string, method: keyof typeof native, options: unknown) => native[method](options),
  });
});

afterEach(() => {
  // `Capacitor` is one object for all tests, and `restoreAllMocks` undoes only the spies, not
  // these assigned members.
  Object.assign(Capacitor, { PluginHeaders: undefined, nativePromise: undefined });
  vi.restoreAllMocks();
});

describe("the phone's settings", () => {
  const open = (target = NativeSettingsTarget.WIFI) => new CapacitorPhoneAccess().openSettings(target);

  it.each([
    [NativeSettingsTarget.WIFI, 'wifi'],
    [NativeSettingsTarget.BLUETOOTH, 'bluetooth'],
    [NativeSettingsTarget.LOCATION, 'location'],
    [NativeSettingsTarget.APPLICATION, 'application_details'],
  ])("%s is Android's page %s, and the app's own page on an iPhone", async (target, optionAndroid) => {
    native.open.mockResolvedValue({ status: true });
    await open(target);
    expect(native.open.mock.calls).toEqual([[{ optionAndroid, optionIOS: 'app' }]]);
  });

  it('count as open while the person is still in them', async () => {
    // This promise never settles, as when the person stays in the settings. The call can resolve
    // only through the time limit of `openNativeSettings`, so the test really waits that half
    // second.
    native.open.mockReturnValue(new Promise(() => {}));
    await expect(open()).resolves.toBeUndefined();
  });

  it('fail when the phone refuses', async () => {
    // A refusal takes two forms: a rejection, whose error is passed on unchanged, and a reply with
    // a false status, which becomes `settings_not_opened`.
    native.open.mockRejectedValueOnce(new Error('no such page')).mockResolvedValueOnce({ status: false });
    await expect(open()).rejects.toThrow('no such page');
    await expect(open()).rejects.toThrow('settings_not_opened');
  });
});

describe('the barcode scanner', () => {
  it('tells a code, a closed scanner and a failure apart', async () => {
    // The answers are used up in this order, one for each call of `scanWithCamera` below. The two
    // rejections differ only in their text.
    native.scan
      .mockResolvedValueOnce({ barcodes: [{ rawValue: '036000291452', format: 'UPC_A' }] })
      .mockRejectedValueOnce(new Error('scan canceled.'))
      .mockRejectedValueOnce(new Error('camera in use'));
    expect(await scanWithCamera()).toEqual({ text: '036000291452', format: 'UPC_A', cancelled: false });
    expect(await scanWithCamera()).toMatchObject({ cancelled: true });
    await expect(scanWithCamera()).rejects.toThrow('camera in use');
  });

  it('has Android fetch its scanner for the next try', async () => {
    vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android');
    // The first try finds no scanner module and fails after asking for it; the second finds it and
    // scans.
    native.isGoogleBarcodeScannerModuleAvailable
      .mockResolvedValueOnce({ available: false })
      .mockResolvedValueOnce({ available: true });
    native.scan.mockResolvedValue({ barcodes: [{ rawValue: 'hello', format: 'QR_CODE' }] });
    await expect(scanWithCamera()).rejects.toThrow('scanner_not_installed');
    expect(await scanWithCamera()).toMatchObject({ text: 'hello' });
    // Counted after both tries, so it also shows that the second one doesn't install again.
    expect(native.installGoogleBarcodeScannerModule).toHaveBeenCalledOnce();
  });
});

describe('the biometric sensor', () => {
  // A function, so that the sensor is injected inside the test, after its spies are in place.
  const sensor = () => TestBed.inject(BIOMETRIC_SENSOR);

  it.each([
    ['Touch ID', 1, 'finger'],
    ['Face ID', 2, 'face'],
    ["Android's fingerprint", 3, 'finger'],
    ["Android's face recognition", 4, 'biometric'],
  ])('%s is named', async (_, biometryType, type) => {
    // The type number decides the name. Face recognition is `face` for 2 but only `biometric` for
    // 4.
    native.checkBiometry.mockResolvedValue({ isAvailable: true, biometryType });
    expect(await sensor().availability()).toEqual({ type });
  });

  it('is not available on a phone that lacks its native side', async () => {
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
    vi.spyOn(Capacitor, 'isPluginAvailable').mockReturnValue(false);
    // The sensor would report itself available, so the rejection must come from the missing
    // plugin.
    native.checkBiometry.mockResolvedValue({ isAvailable: true, biometryType: 3 });
    await expect(sensor().availability()).rejects.toMatchObject({ code: -101 });
  });

  it('is not available while no finger is enrolled', async () => {
    // A fingerprint type is given here as well: the type alone doesn't make the sensor available,
    // and the code picks the number.
    native.checkBiometry.mockResolvedValue({ isAvailable: false, biometryType: 3, code: 'biometryNotEnrolled' });
    await expect(sensor().availability()).rejects.toMatchObject({ code: -106 });
  });

  it.each([
    [['userCancel', 'appCancel', 'systemCancel', 'userFallback'], -108],
    [['biometryNotAvailable'], -101],
    [['authenticationFailed'], -102],
    [['biometryNotEnrolled'], -106],
    [['passcodeNotSet', 'noDeviceCredential'], -110],
    [['biometryLockout'], -111],
    [['invalidContext', undefined], -100],
  ])('a prompt that fails with %j gives %i', async (codes, number) => {
    // Several of the plugin's codes share one number, so each is tried in turn. The last row
    // includes a failure without a code, which gets -100 like `invalidContext`.
    for (const code of codes) {
      native.authenticate.mockRejectedValue({ code });
      const prompt = sensor().prompt({ title: 'Sign in', allowPasscodeFallback: true, confirmationRequired: false });
      await expect(prompt).rejects.toMatchObject({ code: number });
    }
  });
});
