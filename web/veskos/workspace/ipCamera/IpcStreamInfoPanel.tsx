import { type ReactNode, useEffect, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../kit/controls/modals';
import { PanelRadio } from '../../../kit/controls/smallControls';
import { IpcDetailTab } from '../../foundation/enums/ipCamera';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { IpcDecodeDetail, IpcDecodeInfo } from '../../foundation/types/ipCamera';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getIpcInfoFieldConfigs, nameDecodeMode, showDecodeField, showFetchField } from './ipcInfoFields';
import './ipcStreamInfo.css';

const TAB_TITLES: Readonly<Record<IpcDetailTab, MessageId>> = {
  [IpcDetailTab.decodeStatus]: 'ipc-decode-state',
  [IpcDetailTab.flowState]: 'ipc-stream-state',
  [IpcDetailTab.decodeDetails]: 'ipc-decode-details',
  [IpcDetailTab.resourceDetails]: 'ipc-resource-details',
};

const WIDTH = 660;
const FIELDS = getIpcInfoFieldConfigs();
const NO_SLOT = -1;

/**
 * The window about the IP camera that a layer shows: why there is no picture, and what the decoding cards have left.
 */
export function IpcStreamInfoPanel() {
  const formatMessage = useFormatMessage();
  const info = useEditorStore(({ ipcDecodeInfo }) => ipcDecodeInfo);
  const setIpcDecodeInfo = useEditorStore((store) => store.setIpcDecodeInfo);
  const close = () => setIpcDecodeInfo(undefined);
  // The window is closed with the page, so that nobody finds an old one on coming back.
  useEffect(() => () => setIpcDecodeInfo(undefined), [setIpcDecodeInfo]);
  if (!info) return null;
  return (
    <KitModal
      open
      centered
      width={WIDTH}
      title={formatMessage({ id: 'ipc-modal-title' })}
      footer={
        <KitButton type="primary" autoFocus onClick={close}>
          {formatMessage({ id: 'common-action-ok' })}
        </KitButton>
      }
      onCancel={close}
    >
      <Details info={info} />
    </KitModal>
  );
}

/** The tabs of the window. They begin with the first each time that it opens. */
function Details({ info }: { info: OnDevice<IpcDecodeInfo> }) {
  const [tab, setTab] = useState(IpcDetailTab.decodeStatus);
  const Content = CONTENTS[tab];
  return (
    <div className="ipc-stream-info">
      <PanelRadio
        aria-orientation="vertical"
        tabArray={Object.values(TAB_TITLES)}
        clickedIndex={tab}
        onClick={(index) => setTab(index)}
      />
      <div role="tabpanel">
        <Content info={info} />
      </div>
    </div>
  );
}

const Row = ({ title, children }: { title: MessageId; children: ReactNode }) => (
  <>
    <dt>{useFormatMessage()({ id: title })}</dt>
    <dd>{children}</dd>
  </>
);

function DecodeStatus({ info: { decodeStateInfo } }: { info: IpcDecodeInfo }) {
  const formatMessage = useFormatMessage();
  if (!decodeStateInfo) return null;
  return (
    <dl>
      {FIELDS[IpcDetailTab.decodeStatus].map(({ key, title }) => (
        <Row key={key} title={title}>
          {showDecodeField(decodeStateInfo, key, formatMessage)}
        </Row>
      ))}
    </dl>
  );
}

function FlowState({ info: { sn, fetchStateInfo } }: { info: OnDevice<IpcDecodeInfo> }) {
  const formatMessage = useFormatMessage();
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  if (!fetchStateInfo) return null;
  return (
    <dl>
      {FIELDS[IpcDetailTab.flowState].map(({ key, title }) => (
        <Row key={key} title={title}>
          {showFetchField(fetchStateInfo, key, formatMessage, description)}
        </Row>
      ))}
    </dl>
  );
}

const nameCard = (slotId: number) => `INPUT ${slotId + 1}`;

function DecodeDetails({ info: { decodeDetails, decodeSlotId } }: { info: IpcDecodeInfo }) {
  const formatMessage = useFormatMessage();
  const none = formatMessage({ id: 'ipc-decoding-info-empty' });
  const card = decodeDetails.find(({ decodeSubcardSlotId }) => decodeSubcardSlotId === decodeSlotId);
  const shown = {
    decodeSubcardSlotId: card ? nameCard(card.decodeSubcardSlotId) : none,
    decodeCapacity: card ? nameDecodeMode(card.decodeCapacity, formatMessage) : none,
    progressValue: card ? <ResourceBar card={card} /> : decodeSlotId === NO_SLOT && none,
  };
  return (
    <dl>
      {FIELDS[IpcDetailTab.decodeDetails].map(({ key, title }) => (
        <Row key={key} title={title}>
          {shown[key]}
        </Row>
      ))}
    </dl>
  );
}

function ResourceDetails({ info: { decodeDetails } }: { info: IpcDecodeInfo }) {
  const formatMessage = useFormatMessage();
  return (
    <table>
      <thead>
        <tr>
          <th>{formatMessage({ id: 'ipc-decode-subcard-slot-id' })}</th>
          <th colSpan={2}>{formatMessage({ id: 'ipc-decode-resource' })}</th>
        </tr>
      </thead>
      <tbody>
        {decodeDetails.map((card) => (
          <tr key={card.decodeSubcardSlotId}>
            <td>{nameCard(card.decodeSubcardSlotId)}</td>
            <td>{nameDecodeMode(card.decodeCapacity, formatMessage)}</td>
            <td>
              <ResourceBar card={card} />
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

const CONTENTS = {
  [IpcDetailTab.decodeStatus]: DecodeStatus,
  [IpcDetailTab.flowState]: FlowState,
  [IpcDetailTab.decodeDetails]: DecodeDetails,
  [IpcDetailTab.resourceDetails]: ResourceDetails,
};

/** The units that a card has, as a bar of segments. Those in use are lit. */
function ResourceBar({ card }: { card: IpcDecodeDetail }) {
  const { decodeResourceUsedCount: used, decodeResourceTotalCount: total } = card;
  if (!total) return null;
  return (
    <span className="ipc-resource">
      <span aria-hidden>
        {Array.from({ length: total }, (_, index) => (
          <i key={index} data-lit={index < used} />
        ))}
      </span>
      {used}/{total}
    </span>
  );
}
