const hour = 3600_000;
const day = 24 * hour;

/** The same number between 0 and 1 for the same text. */
function steadyFraction(text: string): number {
  let sum = 7;
  for (const letter of text) sum = (sum * 31 + letter.charCodeAt(0)) % 10_007;
  return sum / 10_007;
}

/** Made-up readings up to a moment: hours of a day, days of a week or month, months of a year. */
export function energyPoints(period: 'Day' | 'Week' | 'Month' | 'Year', until: string | undefined, source: string) {
  const end = Date.parse(until ?? '') || Date.now();
  const { count, step } = {
    Day: { count: 24, step: hour },
    Week: { count: 7, step: day },
    Month: { count: 30, step: day },
    Year: { count: 12, step: 30.4 * day },
  }[period];
  return Array.from({ length: count }, (_, index) => {
    const time = new Date(end - (count - 1 - index) * step);
    const timestamp = time.toISOString();
    const kilowattHours = ((step / day) * (4 + 8 * steadyFraction(source + timestamp.slice(0, 10)))).toFixed(2);
    return {
      timestamp,
      energyConsumption: Number(kilowattHours),
      theDay: time.getUTCDate(),
      theMonth: time.getUTCMonth() + 1,
      theYear: time.getUTCFullYear(),
    };
  });
}
