import { useEffect } from 'react';
import { useSelectedMedia } from '../../../desk/media/mediaLists';
import { useKeyPanelData } from '../../../desk/panel/useKeyPanelData';
import { useKeySkin } from '../../../desk/panel/useKeySkin';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { followLatestReport } from '../../../device/reports/latestReports';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { CueKeyBindPanel } from './CueKeyBindPanel';
import { CueProgramList } from './CueProgramList';

/**
 * The workspace of the selected media server: its programmes, beside the desk's keys to which they can be bound. Until
 * the servers are read it is empty, since nobody knows yet whether there are any.
 */
export function MediaCueWorkspace({ areServersRead }: { areServersRead: boolean }) {
  const formatMessage = useFormatMessage();
  const keys = useKeyPanelData();
  const [server] = useSelectedMedia();
  const { getSkinData } = useKeySkin();
  const { isRead, failure, readAgain } = useServiceReading(keys.getActivedConfigDetail);
  // The keys are read again when the desk has got another configuration.
  useEffect(() => followLatestReport(DeviceReportTag.deskConfigTag, () => void readAgain()), [readAgain]);
  useEffect(() => void getSkinData(), [getSkinData]);

  if (!server && !areServersRead) return <div className="media-cues" />;
  if (!server) return <NoSelectionView message={formatMessage({ id: 'no-signal' })} />;
  return (
    <div className="media-cues">
      <CueProgramList key={server.serverId} server={server} keys={keys} />
      {failure && !isRead ? (
        <ReadingFailure failure={failure} onRetry={readAgain} />
      ) : (
        <CueKeyBindPanel serverId={server.serverId} keys={keys} />
      )}
    </div>
  );
}
