import { useEffect, useState } from 'react';
import { getKitSetting } from '../config/kitSettings';

/** The sections that are folded or unfolded since the page was opened. */
const known = new Map<string, boolean>();

const toChoice = (section: string) => `section-folded:${section}`;

/** Whether a section is folded, which is remembered. Most sections are unfolded at first. */
export function useFold(section: string, startsFolded = false): [isFolded: boolean, fold: (isFolded: boolean) => void] {
  const [isFolded, setFolded] = useState(known.get(section) ?? startsFolded);

  useEffect(() => {
    let isGone = false;
    if (!known.has(section)) {
      void getKitSetting('storedChoices')
        ?.get(toChoice(section))
        .then((stored) => {
          if (known.has(section)) return;
          const wasFolded = typeof stored === 'boolean' ? stored : startsFolded;
          known.set(section, wasFolded);
          if (!isGone) setFolded(wasFolded);
        });
    }
    return () => {
      isGone = true;
    };
  }, [section, startsFolded]);

  return [
    isFolded,
    (next) => {
      known.set(section, next);
      setFolded(next);
      // Where nothing can be stored, the choice still holds until the page closes.
      getKitSetting('storedChoices')
        ?.set(toChoice(section), next)
        .catch(() => undefined);
    },
  ];
}
