import { useEffect, useMemo, useState } from 'react';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { compareByPlace } from '../../device/connectors/compareByPlace';
import { isOfSdiMatrix } from '../../device/connectors/interfaceSettingAction';
import { findSdiFault } from '../../device/connectors/sdiMatrix';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { SdiMatrixSourceType } from '../../foundation/enums/interface';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SdiMatrixOutput, SdiMatrixSource, SdiMatrixSourceGroup } from '../../foundation/types/sdiMatrix';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { AttributePanel } from '../attributes/AttributePanel';
import type { DeviceTreeClick } from '../attributes/deviceClick';
import { NothingChosen } from '../attributes/NothingChosen';
import { nameSdiMatrixSource, nameSdiMatrixType, sortSdiMatrixSources, withInputGroup } from './sdiMatrixSources';
import { changeSdiSource, findShownSource, loadSdiMatrix, sdiMatrixAtom } from './sdiMatrixStore';

/** The panel that says what each 12G-SDI output of an AUX card shows. */
export function SdiMatrixPanel({ sn }: DeviceTreeClick['payload']) {
  const formatMessage = useFormatMessage();
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const obstacle = useDeviceObstacle(sn);
  const matrix = useAtomValue(sdiMatrixAtom);
  const [failure, setFailure] = useState<Failure>();
  // Whether the matrix is being read. A choice that was made before the answer would be overwritten by it.
  const [isReading, setReading] = useState(true);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    setFailure(undefined);
    if (obstacle) return undefined;
    let isOpen = true;
    setReading(true);
    void loadSdiMatrix(sn).then((result) => {
      if (!isOpen) return;
      setFailure(result);
      setReading(false);
    });
    return () => {
      isOpen = false;
    };
  }, [sn, attempt, obstacle]);

  const read = matrix?.sn === sn ? matrix : undefined;
  const groups = useMemo(
    () =>
      read &&
      sortSdiMatrixSources(
        withInputGroup(read.groups, interfaces, formatMessage({ id: 'sdi-matrix-setting-Input' })),
        interfaces,
      ),
    [read, interfaces, formatMessage],
  );
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const outputs = useMemo(() => {
    const slots = cards?.filter(({ online }) => SUBCARD_ONLINE_VALUES.includes(online)).map(({ slotId }) => slotId);
    return (interfaces ?? [])
      .filter(isOfSdiMatrix)
      .filter(({ interfaceIdObj }) => slots?.includes(interfaceIdObj.slotId))
      .toSorted(compareByPlace);
  }, [interfaces, cards]);
  if (outputs.length === 0) return <NothingChosen />;
  return (
    <AttributePanel title={formatMessage({ id: 'sdi-matrix-title' })}>
      <div className="attribute-sections">
        {failure && <RetryAlert title={describeRefusal(failure)} onRetry={() => setAttempt(attempt + 1)} />}
        {!failure && !groups && <p className="no-rows">{formatMessage({ id: obstacle ?? 'loading' })}</p>}
        {read && groups && (
          <FoldingSection titleId="sdi-matrix-setting-source-title">
            {outputs.map((output, index) => (
              <OutputRow
                key={output.interfaceId}
                sn={sn}
                groups={groups}
                output={output}
                index={index}
                interfaces={interfaces}
                isReading={isReading}
                shown={findShownSource(read, output.interfaceId)}
              />
            ))}
          </FoldingSection>
        )}
      </div>
    </AttributePanel>
  );
}

const keyOf = ({ sourceType, sourceId }: Pick<SdiMatrixSource, 'sourceType' | 'sourceId'>) =>
  `${sourceType} ${sourceId}`;

const toOption = (source: SdiMatrixSource) => ({ value: keyOf(source), label: nameSdiMatrixSource(source) });

const toOptions = (groups: readonly SdiMatrixSourceGroup[]) =>
  groups.map((group) =>
    group.sourceInfo.length > 0
      ? { label: nameSdiMatrixType(group.sourceType, group.sourceName), options: group.sourceInfo.map(toOption) }
      : toOption(group),
  );

const FAULTS = {
  offline: ['sdi-matrix-setting-source-outLine-msg', 'sdi-matrix-setting-source-outLine'],
  notStandard: ['sdi-matrix-setting-source-standard-msg', 'sdi-matrix-setting-source-standard'],
} as const satisfies Record<string, readonly [short: MessageId, whole: MessageId]>;

interface OutputRowProps {
  sn: string;
  groups: readonly SdiMatrixSourceGroup[];
  interfaces: readonly InterfaceRecord[] | undefined;
  output: InterfaceRecord;
  /** The place among the outputs of the matrix. */
  index: number;
  shown: SdiMatrixOutput;
  isReading: boolean;
}

function OutputRow({ sn, groups, interfaces, output, index, shown, isReading }: OutputRowProps) {
  const formatMessage = useFormatMessage();
  const obstacleId = useDeviceObstacle(sn);
  const obstacle = obstacleId && formatMessage({ id: obstacleId });
  const sources = groups.flatMap((group) => (group.sourceInfo.length > 0 ? group.sourceInfo : group));
  const chosen = sources.find((source) => keyOf(source) === keyOf(shown));

  const isInput = shown.sourceType === SdiMatrixSourceType.Input;
  const input = isInput ? interfaces?.find(({ interfaceId }) => interfaceId === shown.sourceId) : undefined;
  // The fault of the source. An input that is gone, such as one of a card that was pulled out, sends nothing either.
  const fault = isInput ? (input ? findSdiFault(input) : 'offline') : undefined;
  const [shortId, wholeId] = fault ? FAULTS[fault] : [];
  const { name } = output.general;
  const facts = {
    deviceName: findKnownDevice(sn)?.deviceName ?? sn,
    index: index + 1,
    source: chosen ? nameSdiMatrixSource(chosen) : String(shown.sourceId),
  };
  return (
    <div data-output={output.interfaceId}>
      <div className="fenn-field-row" data-kind="select" title={obstacle}>
        <span className="fenn-field-label ellipsis" title={name}>
          {name}
        </span>
        <SelectWithSuffix<string>
          aria-label={`${name}${colon()}${formatMessage({ id: 'sdi-matrix-setting-source-title' })}`}
          value={chosen ? keyOf(shown) : nameSdiMatrixType(shown.sourceType)}
          options={toOptions(groups)}
          popupMatchSelectWidth={false}
          disabled={isReading || obstacle !== undefined}
          onChange={(key) => {
            const source = sources.find((one) => keyOf(one) === key);
            if (!source) return;
            const { sourceId, sourceType } = source;
            void changeSdiSource([{ sn, id: output.interfaceId }], () => ({ sourceId, sourceType }));
          }}
        />
      </div>
      {shortId && wholeId && (
        <p className="timing-error" role="status" title={formatMessage({ id: wholeId }, facts)}>
          {formatMessage({ id: shortId })}
        </p>
      )}
    </div>
  );
}
