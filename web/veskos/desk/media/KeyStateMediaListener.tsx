import { useEffect } from 'react';
import { isEqual } from '../../../common/isEqual';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import {
  cueListAtom,
  keysStateAtom,
  type MediaServer,
  mediaListAtom,
  selectedMediaAtom,
} from '../../foundation/stores/deskAtoms';
import type { KeyBizState } from '../../foundation/types/deskKeys';
import type { PageReport } from '../../foundation/types/pageReport';
import { isAboutOwnDesk } from '../configuration/isAboutOwnDesk';
import { mergeKeyStates } from '../panel/mergeKeyStates';
import { setCue, setMedia } from './mediaLists';

/**
 * Keeps what the main page knows of the desk's keys and of the media servers up to date. It draws nothing. On a computer
 * the desk has a window of its own, which keeps the states of the keys itself.
 */
export function KeyStateMediaListener(): null {
  useEffect(
    () =>
      listenToServiceReports({
        [Tag.keysStateTag]({ protocolData, protocolHeader }: PageReport<KeyBizState[]>) {
          if (!protocolData || ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return;
          // A small console signs its reports. They are about other keys with the same numbers.
          if (!isAboutOwnDesk(protocolHeader)) return;
          keysStateAtom.set(mergeKeyStates(keysStateAtom.get(), protocolData));
        },
        [Tag.mediaServerTag]: ({ protocolData }: PageReport<MediaServer[]>) => noteMedia(protocolData?.[0]),
      }),
    [],
  );
  return null;
}

function noteMedia(reported: MediaServer | undefined): void {
  if (!reported) return;
  const { serverId, programs = [] } = reported;
  const known = mediaListAtom.get();
  const place = known.findIndex((server) => server.serverId === serverId);
  // A report names only what has changed.
  setMedia(place < 0 ? [...known, reported] : known.with(place, { ...known[place], ...reported }));
  if (selectedMediaAtom.get()?.serverId === serverId && !isEqual(programs, cueListAtom.get())) setCue(programs);
}
