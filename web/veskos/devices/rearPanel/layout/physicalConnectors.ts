import { BoardModelId } from '../../../foundation/enums/device';
import { InterfaceType } from '../../../foundation/enums/interface';
import { FIBER_100G_PAIR, SDI_12G_CONNECTORS } from './panelParts';

export interface PhysicalConnector {
  type: InterfaceType;
  index: number;
}

const { HDMI_2_0, SDI_12G } = InterfaceType;

const fourAndFour = [
  ...[0, 1, 2, 3].map((index) => ({ type: HDMI_2_0, index })),
  ...[4, 5, 6, 7].map((index) => ({ type: SDI_12G, index })),
];

const OUTPUT_CARD = 31040;

/** The cards on which every connector is printed with its number, row by row. */
const PRINTED_IN_ROWS: Readonly<Record<number, readonly PhysicalConnector[] | undefined>> = {
  [OUTPUT_CARD]: fourAndFour,
  [BoardModelId._31041]: fourAndFour,
};

/** The cards whose connectors are always the same, whatever the device tells of them. */
const FIXED: Readonly<Record<number, readonly PhysicalConnector[] | undefined>> = {
  ...PRINTED_IN_ROWS,
  [BoardModelId._31045]: [...FIBER_100G_PAIR, ...SDI_12G_CONNECTORS],
};

export const getPhysicalConnectors = (cardModelId: number) => FIXED[cardModelId];
export const getPrintedRows = (cardModelId: number) => PRINTED_IN_ROWS[cardModelId];

/** Numbers a row of connectors. Those for HDMI start at 1, and all others after them at 5. */
export function labelInterfaceRow(list: readonly PhysicalConnector[], type: InterfaceType) {
  const first = type === HDMI_2_0 ? 1 : 5;
  return list
    .filter((connector) => connector.type === type)
    .map((connector, place) => ({ ...connector, label: String(place + first) }));
}
