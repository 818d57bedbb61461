import { Alert } from 'antd';
import { useState } from 'react';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { putNodeSubcardCapacity } from '../../api/endpoints/nodeCards';
import {
  CAPACITY_NAMES,
  type ChosenCapacity,
  isCapacityChangeForbiddenByBackup,
  listCapacities,
} from '../../device/capabilities/connectorCapacity';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { findScreenOnInterface, isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { getSameGroupInterfaces } from '../../device/timing/groupTiming';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';
import { listInputsOnAir } from '../sources/inputsOnAir';

interface Question {
  textId: MessageId;
  /** Why the answer can only be no, where that is so. */
  obstacle?: MessageId;
  /** Says what would go black on air. */
  onAir: string;
}

/** How large a picture a connector carries. All that share its bandwidth change together, and leave what used them. */
export function CapacityField({ record }: { record: DeviceInterface }) {
  const { sn, auxiliaryInfo } = record;
  const formatMessage = useFormatMessage();
  const workMode = useDeviceSection(sn, DeviceStoreKey.baseInfo)?.mode?.workMode;
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const deviceObstacle = useDeviceObstacle(sn);
  const [asked, ask] = useState<ChosenCapacity>();
  const [isApplying, setApplying] = useState(false);
  const choices = listCapacities(description, workMode, record);
  if (choices.length === 0) return null;

  const members = getSameGroupInterfaces(record);
  const connectors = members.length > 0 ? members : [record];
  const labelId =
    connectors.length > 1 ? 'device-attribute-with-group-connectCapacity' : 'device-attribute-connectCapacity';
  const label = formatMessage({ id: labelId });
  const obstacle = deviceObstacle ?? (record.disabledAttribute ? 'interface-locked' : undefined);

  async function choose(capacity: ChosenCapacity): Promise<void> {
    if (capacity === auxiliaryInfo.connectorInfo.capacity) return;
    if (needsQuestion(connectors)) {
      ask(capacity);
      return;
    }
    setApplying(true);
    const refusal = await changeCapacity(record, connectors, capacity).finally(() => setApplying(false));
    if (refusal) tellRefusal(sn, refusal);
  }

  return (
    <div className="input-name" data-field="capacity">
      <span className="quiet">{label}</span>
      <SelectWithSuffix
        aria-label={label}
        value={auxiliaryInfo.connectorInfo.capacity as ChosenCapacity}
        options={choices.map((value) => ({ value, label: CAPACITY_NAMES[value] }))}
        disabled={obstacle !== undefined || choices.length === 1}
        loading={isApplying}
        title={obstacle && formatMessage({ id: obstacle })}
        onChange={(capacity) => void choose(capacity)}
      />
      {asked !== undefined && (
        <CapacityQuestion
          titleId={labelId}
          connectors={connectors}
          act={() => changeCapacity(record, connectors, asked)}
          onClose={() => ask(undefined)}
        />
      )}
    </div>
  );
}

/** Changes the capacity of the connectors that share one. */
export function changeCapacity(
  { sn, interfaceId: id }: DeviceInterface,
  connectors: readonly DeviceInterface[],
  capacityMode: ChosenCapacity,
): Promise<Failure | undefined> {
  const interfaces = connectors.map(({ interfaceId }) => interfaceId);
  const request = putNodeSubcardCapacity({ capacityMode, interfaces }, { sn });
  return confirmInterface({ sn, id }, request, (now) => now.auxiliaryInfo.connectorInfo.capacity === capacityMode);
}

interface CapacityQuestionProps {
  titleId: MessageId;
  connectors: readonly DeviceInterface[];
  act(): Promise<Failure | undefined>;
  onClose(): void;
}

function CapacityQuestion({ titleId, connectors, act, onClose }: CapacityQuestionProps) {
  const formatMessage = useFormatMessage();
  // The question follows what other consoles do while the operator thinks: they may bring a connector to air, or make
  // it a backup.
  useDeviceSection(connectors[0]?.sn, DeviceStoreKey.layerList);
  useDeviceSection(connectors[0]?.sn, DeviceStoreKey.sourceBackup);
  useScreenStore(({ allScreen }) => allScreen);
  const { textId, obstacle, onAir } = toQuestion(connectors);
  return (
    <ActionDialog
      titleId={titleId}
      act={act}
      onClose={onClose}
      isDangerous={onAir !== ''}
      obstacle={obstacle && formatMessage({ id: obstacle })}
    >
      <p>{formatMessage({ id: obstacle ?? textId })}</p>
      {onAir && !obstacle && (
        <Alert type="error" showIcon title={formatMessage({ id: 'device-connector-on-air' }, { names: onAir })} />
      )}
    </ActionDialog>
  );
}

const areInputs = ([first]: readonly DeviceInterface[]) => first !== undefined && isInputConnector(first);

/** Whether a change of the capacity needs a question. An output that no screen uses can change without one. */
const needsQuestion = (connectors: readonly DeviceInterface[]) =>
  areInputs(connectors) || connectors.some(({ sn, interfaceId }) => isInterfaceUsedByScreen(sn, interfaceId));

function toQuestion(connectors: readonly DeviceInterface[]): Question {
  if (areInputs(connectors)) {
    const sn = connectors[0]?.sn ?? '';
    const backup = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.sourceBackup)?.sourceBackup;
    return {
      textId: 'input-mode-switch-tips',
      onAir: listInputsOnAir(connectors).join(', '),
      ...(isCapacityChangeForbiddenByBackup(backup, connectors) && { obstacle: 'forbidden-capacity-change-tips' }),
    };
  }
  const guids = connectors.flatMap(({ sn, interfaceId }) => findScreenOnInterface(sn, interfaceId)?.guid ?? []);
  const seen = useScreenStore.getState().allScreen.filter((screen) => guids.includes(screen.guid) && isSeen(screen));
  return { textId: 'output-mode-switch-tips', onAir: seen.map(({ name }) => name).join(', ') };
}
