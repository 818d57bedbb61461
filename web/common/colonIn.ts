/** Gives what stands between a label and its text. The Chinese colon has its own width, and no blank after it. */
export const colonIn = (locale: string): string => (/^zh\b/i.test(locale) ? '：' : ': ');
