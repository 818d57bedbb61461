import { useState, type WheelEvent } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { hostListDrags } from '../../../kit/gestures/trackListDrag';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import type { ModelId } from '../../foundation/enums/device';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { getSlotDataByModel } from '../../foundation/tables/outputSlotLayouts';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import { isEmptied } from '../mosaic/findEditObstacle';
import { useScreenStore } from '../stores/screenStore';
import { ConnectorChip } from './ConnectorChip';
import { type Connector, listConnectors, mapUsedInterfaces, readConnectors } from './connectors';
import { selectEditDevice } from './selectEditDevice';
import './interfaceBar.css';

/** The output connectors of one device of the current screen, card by card. */
export function InterfaceBar() {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore((state) => state.currentScreen);
  const ownSn = useScreenStore((state) => state.selectedDevice[0]) ?? screen?.snList[0];
  const [guest, setGuest] = useState<{ guid: string; sn: string }>();
  // A device that does not carry the screen yet is shown only as long as the screen may take a connector of it.
  const sn = screen && guest?.guid === screen.guid && isEmptied(screen) ? guest.sn : ownSn;
  const used = mapUsedInterfaces(useScreenStore((state) => state.allScreen));
  const deviceList = useDeviceListStore((state) => state.deviceList);
  const takesAnyDevice = screen !== undefined && (isPlaceholderScreen(screen.guid) || isEmptied(screen));
  // Which of the other devices have connectors may be known only after the page was opened.
  useDeviceStoresByKey(takesAnyDevice ? deviceList.map((device) => device.sn) : [], DeviceStoreKey.interfaceList);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const describeEmpty = useEmptyText(sn ? [sn] : []);
  if (!screen || !sn) return null;

  const { guid, snList } = screen;
  const devices = deviceList.filter(
    (device) => snList.includes(device.sn) || (takesAnyDevice && readConnectors(device.sn).length > 0),
  );
  const connectors = orderBySlots(listConnectors(sn, interfaces ?? [], cards ?? []), readDeviceBaseInfo(sn)?.modelId);
  function choose(chosen: string): void {
    const isGuest = takesAnyDevice && !isPlaceholderScreen(guid) && !snList.includes(chosen);
    setGuest(isGuest ? { guid, sn: chosen } : undefined);
    if (!isGuest) selectEditDevice(chosen);
  }

  const cardNames = new Map(connectors.map(({ slotId, cardName }) => [slotId, cardName]));
  const title = formatMessage({ id: 'output-editor-bar' });
  const hint = formatMessage({ id: 'output-editor-bar-hint' });
  return (
    <section className="interface-bar" aria-label={title}>
      <header>
        <div className="devices" data-one-tab-stop onWheel={scrollSideways}>
          {devices.map((device) => (
            <KitButton
              key={device.sn}
              type="text"
              title={`${device.deviceName} ${device.ip}`}
              data-device={device.sn}
              aria-pressed={device.sn === sn}
              onClick={() => choose(device.sn)}
            >
              {device.deviceName}
            </KitButton>
          ))}
        </div>
        {connectors.length > 0 && <p title={hint}>{hint}</p>}
      </header>
      <div key={sn} ref={hostListDrags} className="cards" data-one-tab-stop onWheel={scrollSideways}>
        {Array.from(cardNames, ([slotId, cardName]) => (
          <fieldset key={slotId}>
            <legend className="group-title">{cardName}</legend>
            <div>
              {connectors
                .filter((connector) => connector.slotId === slotId)
                .map((connector) => (
                  <ConnectorChip
                    key={connector.interfaceId}
                    connector={connector}
                    guid={guid}
                    usedBy={used.get(bottomInterfaceKey(connector))}
                  />
                ))}
            </div>
          </fieldset>
        ))}
        {connectors.length === 0 && <p>{describeEmpty('output-source-no-data')}</p>}
      </div>
    </section>
  );
}

/** Puts connectors into the order of the slots, which some frames have of their own. */
function orderBySlots(connectors: readonly Connector[], modelId: ModelId | undefined): readonly Connector[] {
  const { slotData, AUXSlotData } = getSlotDataByModel(modelId) ?? {};
  if (!slotData || !AUXSlotData) return connectors;
  const slots = [...slotData, ...AUXSlotData];
  const placeOf = ({ slotId }: Connector) => (slots.includes(slotId) ? slots.indexOf(slotId) : slots.length);
  return connectors.toSorted((a, b) => placeOf(a) - placeOf(b));
}

/** Scrolls the bar sideways by a mouse wheel that turns only one way. */
function scrollSideways({ currentTarget, deltaY }: WheelEvent): void {
  currentTarget.scrollLeft += deltaY;
}
