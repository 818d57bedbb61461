import { useEffect, useEffectEvent } from 'react';
import { useSelectedMedia } from '../../../desk/media/mediaLists';
import { useKeyPanelData } from '../../../desk/panel/useKeyPanelData';
import { useKeySkin } from '../../../desk/panel/useKeySkin';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useIsConnected } from '../../home/condition/useDeviceCondition';
import { CueKeyBindPanel } from './CueKeyBindPanel';
import { CueProgramList } from './CueProgramList';

/** The programmes of the selected media server beside the desk's keys to which they can be bound. */
export function MediaCueWorkspace() {
  const formatMessage = useFormatMessage();
  const keys = useKeyPanelData();
  const [server] = useSelectedMedia();
  const { getSkinData } = useKeySkin();
  const load = useEffectEvent(() => void keys.getActivedConfigDetail());
  const isConnected = useIsConnected();
  // What could not be read is read once there is a connection again.
  useEffect(() => {
    if (isConnected) load();
  }, [isConnected]);
  useEffect(() => void getSkinData(), [getSkinData]);

  if (!server) return <NoSelectionView message={formatMessage({ id: 'no-signal' })} />;
  return (
    <div className="media-cues">
      <CueProgramList key={server.serverId} server={server} keys={keys} />
      <CueKeyBindPanel serverId={server.serverId} keys={keys} />
    </div>
  );
}
