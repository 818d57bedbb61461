/*
 * Shows the panel of a device with its button and notes, a text when the device has no cards, and
 * nothing while there is no layout. Signal states do not pass through the props: followStates
 * writes them into one PanelPicture, and each connector watches its own entry there. A changed
 * signal thus need not draw the whole panel again.
 */
import { useEffect, useMemo } from 'react';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  currentDeviceManager,
  readDeviceInterfaceList,
  readDeviceSubcardList,
} from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { FrontPanelStatusButton } from './FrontPanelStatusButton';
import { PanelDrawing } from './PanelDrawing';
import { PanelPicture, showSignalStates } from './panelPicture';
import { showSocketStates } from './panelSockets';
import { readPanelDevice } from './readPanelDevice';
import { SlotNotes } from './SlotNotes';
import { panelLayoutAtom, useDevicePanelConfig } from './useDevicePanelConfig';
import './rearPanel.css';

/** The view of the entered device from behind. A click on a connector or a card opens its settings. */
export function RearPanel({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText([sn]);
  useDevicePanelConfig();
  const layout = useAtomValue(panelLayoutAtom);
  const modelId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.modelId);
  const hasCards = useDeviceValue(sn, DeviceStoreKey.subcardList, (cards) => Boolean(cards?.length));
  // Kept for the life of the view, since the connectors watch this very object and would have to
  // start over with a new one.
  const picture = useMemo(() => new PanelPicture(), []);
  // The returned function is the effect's cleanup, so the old device is left before another is
  // followed.
  useEffect(() => followStates(sn, picture), [sn, picture]);

  // The early returns stand after all hooks, which must run in the same order at every render.
  if (!hasCards) return <p className="no-rows">{describeEmpty('panel-no-cards')}</p>;
  if (!layout) return null;
  return (
    <section className="rear-panel" aria-label={formatMessage({ id: 'device-home-rear-panel' })}>
      <PanelDrawing sn={sn} layout={layout} picture={picture} />
      <FrontPanelStatusButton modelId={modelId} sn={sn} />
      <SlotNotes sn={sn} />
    </section>
  );
}

/** Shows on the drawing what signals the connectors see, for as long as the view follows it. */
export function followStates(sn: string, picture: PanelPicture): (() => void) | undefined {
  let shown: readonly unknown[] = [];
  function show(): void {
    // A card that is plugged in may be reported after its connectors.
    const lists = [readDeviceInterfaceList(sn), readDeviceSubcardList(sn)];
    // Lists are compared by identity. The first call has nothing to compare with, so it counts as
    // new.
    const isNew = lists.some((list, at) => list !== shown[at]);
    if (isNew) showSignalStates(readPanelDevice(sn), 'uuid', undefined, 'state', picture);
    shown = lists;
    showSocketStates(sn, picture);
  }
  // Shown once before watching, or the drawing would stay without states until the first change.
  show();
  return currentDeviceManager()?.watchDevice(sn, show);
}
