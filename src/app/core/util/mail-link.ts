/** A prepared message for the person's mail program. Empty lines are left out; the subject has to be plain words. */
export function mailLink(mailbox: string, subject: string, lines: string[]): string {
  const body = `${lines.filter(Boolean).join('\n')}\n`;
  return `mailto:${mailbox}?subject=${subject}&body=${encodeURIComponent(body)}`;
}
