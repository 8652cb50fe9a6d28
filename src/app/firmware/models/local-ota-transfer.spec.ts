import { expect, it } from 'vitest';
import { isDeviceAddress, LocalOtaTransferStateMachine } from './local-ota-transfer';

it.each([
  [
    'the next offset',
    ['1024', '2048', '2500'],
    [
      [0, 1024],
      [1024, 1024],
      [2048, 452],
    ],
  ],
  [
    'no number',
    ['OK', '', undefined],
    [
      [0, 1024],
      [1024, 1024],
      [2048, 452],
    ],
  ],
  [
    'a new beginning, then more than there is',
    ['1024', '0', '9999'],
    [
      [0, 1024],
      [1024, 1024],
      [0, 1024],
    ],
  ],
])('follows a device that answers %s', async (_, answers, expected) => {
  const download = async () => new Uint8Array(2500);
  const machine = new LocalOtaTransferStateMachine({ metadata: { version: '1.0.0' }, blockSize: 1024, download });
  const pieces: number[][] = [];
  await machine.download();
  await machine.sendImage(async (piece, offset) => answers[pieces.push([offset, piece.length]) - 1]);
  expect([pieces, machine.offset]).toEqual([expected, 2500]);
});

it('takes only four plain numbers for an address', () => {
  const addresses = [
    '192.168.1.20',
    '0.0.0.0',
    '10.0.0.256',
    '010.0.0.1',
    '10.0.0.1@a.example',
    '10.0.0.1/x',
    '',
    null,
  ];
  expect(addresses.filter(isDeviceAddress)).toEqual(['192.168.1.20']);
});
