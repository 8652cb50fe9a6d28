/** What a page shows of the transfer of an image, over Wi-Fi or Bluetooth. */
export type TransferViewMode = 'INTRO' | 'TRANSFER_ACTIVE' | 'TRANSFER_COMPLETE' | 'TRANSFER_ERROR';
