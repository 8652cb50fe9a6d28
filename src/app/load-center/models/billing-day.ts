export const MIN_BILLING_DAY = 1;
/** The last day that every month has. */
export const MAX_BILLING_DAY = 28;

export const clampBillingDay = (day: number) => Math.min(Math.max(day, MIN_BILLING_DAY), MAX_BILLING_DAY);
export const getBillingDayOptionsList = () => Array.from({ length: MAX_BILLING_DAY }, (_, index) => index + 1);
