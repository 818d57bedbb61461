/**
 * Keeps the readings of a device behind the changes that it has not answered yet. A reading that overtakes a change
 * gives the old value, and where no report tells of the new one, that would stay on the page.
 */
export function trackAnswers() {
  /** Resolves when all changes of a device have been answered, by serial number. */
  const underWay = new Map<string, Promise<unknown>>();
  return {
    track<Answer>(sn: string, answer: Promise<Answer>): Promise<Answer> {
      underWay.set(sn, Promise.allSettled([underWay.get(sn), answer]));
      return answer;
    },
    untilAnswered: async (sn: string): Promise<void> => void (await underWay.get(sn)),
  };
}
