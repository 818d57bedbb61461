import { useCallback, useEffect } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { clearCues, useGetCue, useMediaList, useSelectedMedia } from '../../../desk/media/mediaLists';
import { colon } from '../../../foundation/messages/colon';
import { selectedMediaAtom } from '../../../foundation/stores/deskAtoms';
import type { MediaServerDetail } from '../../../foundation/types/peripherals';

/**
 * Keeps one of the known media servers selected while the page is open. Gives the function that selects another one.
 */
export function useServerSelection(): (server: MediaServerDetail) => void {
  const { mediaList } = useMediaList();
  const [selected, setSelected] = useSelectedMedia();
  const { getCue } = useGetCue();

  const select = useCallback(
    async (server: MediaServerDetail) => {
      setSelected(server);
      clearCues();
      const failure = await getCue({ serverId: server.serverId });
      if (failure) toast.error(`${server.name}${colon()}${describeRefusal(failure)}`);
    },
    [setSelected, getCue],
  );

  useEffect(() => {
    const fresh = mediaList.find(({ serverId }) => serverId === selected?.serverId);
    const [first] = mediaList;
    if (fresh) setSelected(fresh);
    else if (first) void select(first);
    else if (selected) {
      setSelected(undefined);
      clearCues();
    }
  }, [mediaList, selected, select, setSelected]);

  useEffect(() => () => selectedMediaAtom.set(undefined), []);
  return select;
}
