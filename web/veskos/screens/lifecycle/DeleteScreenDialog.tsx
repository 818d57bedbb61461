import { Alert } from 'antd';
import { useEffect } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isScreenOnAir } from '../air/isScreenOnAir';
import { useAir } from '../air/useAir';
import { describeScreen } from '../list/describeScreen';
import { useScreenStore } from '../stores/screenStore';
import { deleteScreens } from './deleteScreens';
import { findDeleteObstacle } from './screenObstacles';

/**
 * Asks before a screen is deleted. The question follows the screen while it is open: another console may put it on air,
 * or delete it first.
 */
export function DeleteScreenDialog({ guid, onClose }: { guid: string; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore(({ allScreen }) => findScreenByGuid(guid, allScreen));
  const row = useScreenStore(({ screenList }) => screenList.find(({ id }) => id === guid));
  // A super screen is never told as on air: its members stay there without it.
  const isOnAir = useAir(screen, () => screen?.isSuperScreen === false && isScreenOnAir(screen));
  useEffect(() => {
    if (!screen) onClose();
  }, [screen, onClose]);
  if (!screen || !row) return null;
  const { name, isSuperScreen, mosaic } = screen;
  const obstacle = findDeleteObstacle(row);

  return (
    <ActionDialog
      titleId="command-screen-delete"
      okId={isOnAir ? 'screen-delete-on-air-ok' : 'common-delete'}
      isDangerous
      obstacle={obstacle}
      act={() => deleteScreens([guid])}
      onClose={onClose}
    >
      <p>
        <strong>{name}</strong>
        <br />
        <span className="quiet">{describeScreen(screen)}</span>
      </p>
      {isOnAir && <Alert type="error" showIcon title={formatMessage({ id: 'screen-delete-on-air' }, { name })} />}
      {isSuperScreen && <p>{formatMessage({ id: 'screen-delete-members-stay' })}</p>}
      {!isSuperScreen && mosaic.outputs.length > 0 && <p>{formatMessage({ id: 'screen-delete-loses' })}</p>}
      <p>{formatMessage({ id: 'screen-del-tops' })}</p>
      {obstacle && <Alert type="warning" showIcon title={obstacle} />}
    </ActionDialog>
  );
}
