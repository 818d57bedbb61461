import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { keptCameras } from '../../../device/reports/serviceData';
import { ptzSignalListState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { ConsolePicture } from './ConsolePicture';
import { deleteCamera } from './changeCameras';
import { PtzCameraCard } from './PtzCameraCard';
import { PtzCameraDialog } from './PtzCameraDialog';
import './ptzCameras.css';

/** The tab with the cameras that the keys of the desk move. */
export function PtzCameraListView() {
  const formatMessage = useFormatMessage();
  const cameras = useAtomValue(ptzSignalListState);
  const { isRead, failure, readAgain } = useServiceReading(keptCameras.read);
  /** The camera in the dialog, or `new`. */
  const [edited, edit] = useState<PtzSignalRecord | 'new'>();
  const [leavingIds, askToDelete] = useTicks(cameras.map(({ signalId }) => signalId));
  const leaving = cameras.find(({ signalId }) => leavingIds?.includes(signalId));

  function showCameras() {
    // The list waits for a fresh reading, as what is known from an earlier visit may have changed since.
    if (!isRead)
      return failure ? (
        <ReadingFailure failure={failure} onRetry={readAgain} />
      ) : (
        <NoSelectionView icon="icon-loader-4-line" message={formatMessage({ id: 'device-home-loading' })} />
      );
    if (cameras.length > 0) {
      return (
        <ul className="camera-cards">
          {cameras.map((camera) => (
            <PtzCameraCard
              key={camera.signalId}
              camera={camera}
              onEdit={() => edit(camera)}
              onDelete={() => askToDelete([camera.signalId])}
            />
          ))}
          <li>
            <button
              type="button"
              className="add-camera"
              data-command="add-camera"
              aria-label={formatMessage({ id: 'device-btn-add' })}
              title={formatMessage({ id: 'device-btn-add' })}
              onClick={() => edit('new')}
            >
              <KitIcon type="icons-add" />
            </button>
          </li>
        </ul>
      );
    }
    return (
      <NoSelectionView icon="ptz-none" message={formatMessage({ id: 'ptz-no-device' })}>
        <KitButton
          type="primary"
          data-command="add-camera"
          icon={<KitIcon type="icons-add" />}
          onClick={() => edit('new')}
        >
          {formatMessage({ id: 'device-btn-add' })}
        </KitButton>
      </NoSelectionView>
    );
  }

  return (
    <section className="ptz-cameras">
      {showCameras()}
      <ConsolePicture />
      {edited && (
        <PtzCameraDialog
          camera={edited === 'new' ? undefined : edited}
          cameras={cameras}
          onClose={() => edit(undefined)}
        />
      )}
      {leaving && (
        <ActionDialog
          isDangerous
          titleId="common-delete"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={() => deleteCamera(leaving.signalId)}
          onClose={() => askToDelete(undefined)}
        >
          <p>{formatMessage({ id: 'ptz-delete-tips' })}</p>
          <strong>{leaving.name}</strong>
        </ActionDialog>
      )}
    </section>
  );
}
