import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import type { Description } from '../utils/xml/readers';

/** The names of capacities. The others are not worth a name. */
export const CAPACITY_NAMES: Readonly<Partial<Record<ConnectorCapacity, string>>> = {
  [ConnectorCapacity.SL]: 'SL',
  [ConnectorCapacity.DL]: 'DL',
  [ConnectorCapacity._4k]: '4K',
};

/** What the display of a screen's resources says of the capacity of a card. */
export const CAPACITY_MODE_LABELS: typeof CAPACITY_NAMES = {
  ...CAPACITY_NAMES,
  [ConnectorCapacity.invalid]: 'Invalid',
};

/** The capacities that an operator can choose. */
export type ChosenCapacity = ConnectorCapacity.SL | ConnectorCapacity.DL | ConnectorCapacity._4k;

const CHOICES: readonly ChosenCapacity[] = [ConnectorCapacity.SL, ConnectorCapacity.DL, ConnectorCapacity._4k];

/** Gives the capacities that a connector can have while its device is in this work mode. */
export function listCapacities(
  description: Description,
  workMode: number | undefined,
  { modelId, type }: Pick<InterfaceRecord, 'modelId' | 'type'>,
): readonly ChosenCapacity[] {
  const described =
    description?.subcard(modelId)?.find('Connectors.DeviceMode', workMode)?.list('Capacitys.Capacity') ?? [];
  const values = described
    .filter((capacity) => capacity.list('Connector').some((connector) => connector.number('Type') === type))
    .map((capacity) => capacity.number('Value'));
  return CHOICES.filter((choice) => values.includes(choice));
}

/** Whether backup forbids another capacity: a source and its backup must have the same. */
export function isCapacityChangeForbiddenByBackup(
  setting: Pick<SourceBackupSetting, 'enable' | 'backup'> | undefined,
  connectors: readonly Pick<InterfaceRecord, 'interfaceId' | 'crops'>[],
): boolean {
  if (setting?.enable !== OnOff.on) return false;
  const { input, crop } = LayerSourceType;
  const isOfConnectors = (id: number, type: LayerSourceType) =>
    connectors.some(
      ({ interfaceId, crops }) =>
        (type === input && id === interfaceId) || (type === crop && crops.some(({ cropId }) => cropId === id)),
    );
  return setting.backup.some(
    ({ primarySourceId, primarySourceType, backupSourceId, backupSourceType }) =>
      isOfConnectors(primarySourceId, primarySourceType) || isOfConnectors(backupSourceId, backupSourceType),
  );
}
