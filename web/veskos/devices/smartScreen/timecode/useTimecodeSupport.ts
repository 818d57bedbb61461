import { useEffect, useState } from 'react';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { readConsoleSection } from '../../../device/utils/xml/XmlUtils';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';

/**
 * Says whether the console has a timecode. It is taken to have one until it denies that. A view that has opened without
 * a connection asks once there is one.
 */
export function useTimecodeSupport(): boolean {
  const [isSupported, setSupported] = useState(true);
  const { state } = useAtomValue(serviceConnectionAtom);
  useEffect(() => {
    if (state === 'lost') return;
    let isOver = false;
    void readConsoleSection('timeCode').then((section) => {
      if (!isOver) setSupported(section?.number('TimeCode.Support') !== 0);
    });
    return () => {
      isOver = true;
    };
  }, [state]);
  return isSupported;
}
