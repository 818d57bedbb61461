import { useMemo, useState } from 'react';
import { Navigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInput } from '../../../kit/controls/textInputs';
import { useSteady } from '../../../kit/form/useSteady';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { readPlaceTraits } from '../../device/capabilities/layerFeatures';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { useLinkedInterfaces } from '../../device/link/linkedInterfaces';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { getHomeRoute } from '../../foundation/config/routes';
import { AudioMuteState } from '../../foundation/enums/audio';
import { InterfaceType } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { AudioMatrix } from '../../foundation/types/interfaceAudio';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { AudioMatrixGrid } from './AudioMatrixGrid';
import { type ChannelFilter, FILTER_KINDS, filterChannels, NO_FILTER } from './filterChannels';
import { buildGridScene, type SwitchName } from './gridScene';
import {
  AudioMatrixAxis,
  type ChannelSource,
  findFirstOutputSlot,
  genHeaderData,
  type HeaderTraits,
} from './matrixChannels';
import { handleClearAll, switchChannels, toggleCrosspoint } from './matrixCommands';
import { useAudioMatrix } from './useAudioMatrix';
import './audioMatrix.css';

/** The page on which a technician routes the audio channels of the entered device. */
export function AudioMatrixPage() {
  const formatMessage = useFormatMessage();
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  if (sn === undefined) return <NoSelectionView message={formatMessage({ id: 'no-device-msg' })} />;
  if (!isDeviceAcceptedForLoading(sn)) return <Navigate to={getHomeRoute()} replace />;
  return (
    <div className="audio-matrix-page">
      <AudioMatrixView key={sn} sn={sn} />
    </div>
  );
}

const INPUT_KINDS: readonly MessageId[] = [
  'common-action-All',
  'audio-matrix-inputs',
  'audio-matrix-dante',
  'device-home-audio',
];
const OUTPUT_KINDS: readonly MessageId[] = [
  'common-action-All',
  'audio-matrix-outputs',
  'audio-matrix-dante',
  'device-home-audio',
];
const NO_MATRIX: AudioMatrix = { columnHeader: [], rowHeader: [], matrixData: [] };

function AudioMatrixView({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const { matrix, hasFailed, retry } = useAudioMatrix(sn);
  const [rowFilter, setRowFilter] = useState(NO_FILTER);
  const [columnFilter, setColumnFilter] = useState(NO_FILTER);
  const [isCollapsed, setCollapsed] = useState(false);
  const [isAsking, setAsking] = useState(false);
  useProjectEnd([sn], () => setAsking(false));
  const { rowCards, columnCards } = useChannelCards(sn, matrix ?? NO_MATRIX);
  const scene = useMemo(
    () =>
      buildGridScene({
        matrix: matrix ?? NO_MATRIX,
        rowCards: filterChannels(rowCards, rowFilter),
        columnCards: filterChannels(columnCards, columnFilter),
        isCollapsed,
      }),
    [matrix, rowCards, columnCards, rowFilter, columnFilter, isCollapsed],
  );
  const isEmpty = scene.rows.length === 0 || scene.columns.length === 0;
  const hasChannels = rowCards.length > 0 && columnCards.length > 0;

  return (
    <>
      <Toolbar label={formatMessage({ id: 'common-nav-audio-matrix' })}>
        <ChannelFilterTools
          titleId="audio-matrix-from"
          kinds={INPUT_KINDS}
          filter={rowFilter}
          onChange={setRowFilter}
        />
        <hr />
        <ChannelFilterTools
          titleId="audio-matrix-to"
          kinds={OUTPUT_KINDS}
          filter={columnFilter}
          onChange={setColumnFilter}
        />
        <span className="spring" />
        <KitButton
          data-command="clear-all"
          disabled={!matrix?.matrixData.some((cells) => cells.includes(OnOff.on))}
          onClick={() => setAsking(true)}
        >
          {formatMessage({ id: 'audio-matrix-clear' })}
        </KitButton>
      </Toolbar>
      {hasFailed && <RetryAlert title={formatMessage({ id: 'audio-matrix-unread' })} onRetry={retry} />}
      {!matrix && !hasFailed && <p className="no-rows">{formatMessage({ id: 'loading' })}</p>}
      {matrix && isEmpty && (
        <p className="no-rows">
          {formatMessage({ id: hasChannels ? 'audio-matrix-none-found' : 'audio-matrix-empty' })}
        </p>
      )}
      {matrix && !isEmpty && (
        <AudioMatrixGrid
          scene={scene}
          onCollapse={setCollapsed}
          onToggle={(row, column) => void toggleCrosspoint(sn, row.key, column.key)}
          onSwitch={(channels, name, isOn) => void switchChannels(sn, channels, toChange(name, isOn))}
        />
      )}
      {isAsking && (
        <ActionDialog
          isDangerous
          titleId="audio-matrix-clear"
          // The dialog does not wait: the grid shows at once how it goes, and a refusal is told there.
          act={async () => {
            void handleClearAll(sn);
            return undefined;
          }}
          onClose={() => setAsking(false)}
        >
          <p>{formatMessage({ id: 'audio-matrix-clear-tips' })}</p>
        </ActionDialog>
      )}
    </>
  );
}

const toChange = (name: SwitchName, isOn: boolean) =>
  name === 'isMute'
    ? { isMute: isOn ? AudioMuteState.mute : AudioMuteState.normal }
    : { testAudioEnable: isOn ? OnOff.on : OnOff.off };

/**
 * Gives the channels of both axes. They change with the interfaces, and with those of devices that share some with this
 * one.
 */
function useChannelCards(sn: string, { rowHeader, columnHeader }: AudioMatrix) {
  // The interfaces are compared first, so that hundreds of channels are not put together anew for each signal that
  // comes or goes.
  const interfaces = useSteady((useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? []).map(toChannelSource));
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const shared = useLinkedInterfaces(sn);
  return useMemo(() => {
    const byId = new Map(interfaces.map((record) => [record.interfaceId, record]));
    const traits: HeaderTraits = {
      danteGroupNum: description?.connector(InterfaceType.ETH)?.child('AudioChannel')?.number('GroupNum') || undefined,
      isPluginCardDevice: readPlaceTraits(description).hasSlots,
      outSlotStart: findFirstOutputSlot(description, interfaces),
    };
    return {
      rowCards: genHeaderData(rowHeader, byId, AudioMatrixAxis.row, traits).cards,
      columnCards: genHeaderData(columnHeader, byId, AudioMatrixAxis.col, traits).cards,
    };
  }, [interfaces, description, rowHeader, columnHeader, shared]);
}

const toChannelSource = ({
  interfaceId,
  interfaceIdObj,
  general,
  auxiliaryInfo,
  linkInfo,
  audio,
}: InterfaceRecord): ChannelSource => ({ interfaceId, interfaceIdObj, general, auxiliaryInfo, linkInfo, audio });

interface ChannelFilterToolsProps {
  titleId: MessageId;
  kinds: readonly MessageId[];
  filter: ChannelFilter;
  onChange(filter: ChannelFilter): void;
}

/** The tools that limit what one axis shows. */
function ChannelFilterTools({ titleId, kinds, filter, onChange }: ChannelFilterToolsProps) {
  const formatMessage = useFormatMessage();
  const title = formatMessage({ id: titleId });
  return (
    <fieldset className="channel-filter" aria-label={title} data-filter={titleId}>
      <span className="quiet">{title}</span>
      <PanelRadioTabs
        tabArray={kinds}
        clickedIndex={FILTER_KINDS.indexOf(filter.kind)}
        onClick={(index) => onChange({ ...filter, kind: FILTER_KINDS[index] })}
      />
      <KitInput
        allowClear
        aria-label={`${title}${colon()}${formatMessage({ id: 'audio-matrix-range' })}`}
        placeholder={formatMessage({ id: 'audio-matrix-range' })}
        title={formatMessage({ id: 'audio-matrix-range-tip' })}
        value={filter.range}
        onChange={({ target }) => onChange({ ...filter, range: target.value })}
      />
    </fieldset>
  );
}
