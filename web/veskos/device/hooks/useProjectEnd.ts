import { useEffect, useEffectEvent } from 'react';
import { atEnd } from '../../api/stores/owners';

/** Ends what a view has open about the things of these devices, such as a question, once their ids may mean others. */
export function useProjectEnd(snList: readonly string[], end: (sn: string) => void): void {
  const onEnd = useEffectEvent((sn: string) => {
    if (snList.includes(sn)) end(sn);
  });
  useEffect(() => atEnd('device', onEnd), []);
}
