import { useEffect, useState } from 'react';
import { getKitSetting } from '../config/kitSettings';

/** The sections that are folded or unfolded since the page was opened. */
const known = new Map<string, boolean>();

const toChoice = (section: string) => `section-folded:${section}`;

/** Whether a section is folded, which is remembered. A section is unfolded at first. */
export function useFold(section: string): [isFolded: boolean, fold: (isFolded: boolean) => void] {
  const [isFolded, setFolded] = useState(known.get(section) ?? false);

  useEffect(() => {
    let isGone = false;
    if (!known.has(section)) {
      void getKitSetting('storedChoices')
        ?.get(toChoice(section))
        .then((stored) => {
          if (known.has(section)) return;
          known.set(section, stored === true);
          if (!isGone) setFolded(stored === true);
        });
    }
    return () => {
      isGone = true;
    };
  }, [section]);

  return [
    isFolded,
    (next) => {
      known.set(section, next);
      setFolded(next);
      // Without a place to store it the choice still holds until the page closes.
      getKitSetting('storedChoices')
        ?.set(toChoice(section), next)
        .catch(() => undefined);
    },
  ];
}
