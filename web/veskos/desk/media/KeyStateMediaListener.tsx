import { useEffect } from 'react';
import { isEqual } from '../../../common/isEqual';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { MediaServerType } from '../../foundation/enums/peripherals';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { cueListAtom, keysStateAtom, mediaListAtom, selectedMediaAtom } from '../../foundation/stores/deskAtoms';
import type { KeyBizState } from '../../foundation/types/deskKeys';
import type { PageReport } from '../../foundation/types/pageReport';
import type { MediaServerDetail } from '../../foundation/types/peripherals';
import { mergeKeyStates } from '../panel/mergeKeyStates';
import { setCue, setMedia, sortByProgramIndex } from './mediaLists';

/**
 * Keeps what the main page knows of the desk's keys and of the media servers up to date. It draws nothing. On a
 * computer the desk has a window of its own, which keeps the states of the keys itself.
 */
export function KeyStateMediaListener(): null {
  useEffect(
    () =>
      listenToServiceReports({
        [Tag.keysStateTag]({ protocolData, protocolHeader }: PageReport<KeyBizState[]>) {
          if (!protocolData || ConfigManage.getInstance().getExpandCfg().IsNormalScreen) return;
          // A small console signs its reports, also before the page knows it. Its reports are about other keys with the
          // same numbers.
          if (protocolHeader?.sn) return;
          keysStateAtom.set(mergeKeyStates(keysStateAtom.get(), protocolData));
        },
        [Tag.mediaServerTag]: ({ protocolData }: PageReport<ReportedServer[]>) => noteMedia(protocolData?.[0]),
      }),
    [],
  );
  return null;
}

/**
 * A media server as a report names it. That has only what has changed, so a server that was not known yet can come
 * without a name.
 */
type ReportedServer = Pick<MediaServerDetail, 'serverId'> & Partial<MediaServerDetail>;

const UNKNOWN = { name: '', ip: '', state: OnOff.on, type: MediaServerType.media, version: '', programs: [] };

function noteMedia(reported: ReportedServer | undefined): void {
  if (!reported) return;
  const { serverId, programs } = reported;
  const known = mediaListAtom.get();
  const place = known.findIndex((server) => server.serverId === serverId);
  const server = { ...UNKNOWN, ...known[place], ...reported };
  setMedia(place < 0 ? [...known, server] : known.with(place, server));
  if (!programs || selectedMediaAtom.get()?.serverId !== serverId) return;
  // A list that waits to be shown is older than this one.
  if (isEqual(sortByProgramIndex(programs), cueListAtom.get())) setCue.cancel();
  else setCue(programs);
}
