// The connectors that stand together on a card of a rear panel, with their places.
import type { Description } from '../../../device/utils/xml/readers';
import { InterfaceType } from '../../../foundation/enums/interface';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { PanelSlot } from './listPanelSlots';
import { type PanelElement, type PanelSize, toInterfaceElementId } from './panelLayout';
import { connectorPart, groupPart } from './panelParts';
import { getPhysicalConnectors, getPrintedRows, labelInterfaceRow } from './physicalConnectors';

/**
 * layOut starts its first row below this strip and leaves the strip out of the height it returns.
 * placeCard adds it back, so both must use the same value.
 */
export const HEADER_HEIGHT = 20;
const INSET = 8;
/**
 * On a card 404 wide, the insets leave 388, which is room for nine cells of 42.
 */
const CELL: PanelSize = { width: 42, height: 36 };
const GROUP_GAP = 6;

/** A cluster: connectors that form one input or output, or a single connector. */
export interface Cluster {
  name?: string;
  /**
   * For a group this is the kind of the group, for a single connector its InterfaceType. layOut
   * reads it for groups alone.
   */
  kind: number;
  connectors: readonly (Pick<PanelElement, 'label' | 'rotate'> & {
    id: string;
    type: InterfaceType;
    /**
     * False for a connector that the card has not reported and for the sockets of the device
     * itself.
     */
    isSelectable: boolean;
  })[];
}

/** Lists the clusters of a card in the order of their first connectors. */
export function listClusters(card: SubcardRecord, { slotId, groups }: PanelSlot, description: Description): Cluster[] {
  const { modelId } = card;
  const labels = labelConnectors(card);
  // Holds the connectors that have no cluster yet, by number. Those known from the model come
  // first, so that they are drawn even if the card does not report them.
  const left = new Map<number, { type: InterfaceType; isReported?: true }>(
    (getPhysicalConnectors(modelId) ?? []).map(({ type, index }) => [index, { type }]),
  );
  for (const { index, type } of card.connectors ?? []) left.set(index, { type, isReported: true });

  // Hands out a connector once. A number that an earlier group has taken, or that nobody knows,
  // gives an empty list, so no connector is drawn twice.
  const take = (index: number) => {
    const connector = left.get(index);
    if (!connector) return [];
    left.delete(index);
    const { type, isReported = false } = connector;
    const id = toInterfaceElementId(slotId, modelId, index);
    return [{ id, type, label: labels.get(index), isSelectable: isReported }];
  };
  // Groups known for the slot win over those of the description, even if their list is empty.
  const joined = groups
    ? groups.map((group) => ({
        name: group.name,
        kind: group.logicGroupType as number,
        position: group.connectors.map(({ index }) => index),
      }))
    : (description?.subcard(modelId)?.groups() ?? [])
        .filter(({ position }) => position.length > 1)
        .map(({ InterfaceType: kind = 0, position }) => ({ name: '', kind, position }));

  // The groups must take their connectors before the singles are made, since whatever remains in
  // the map then stands alone.
  const clusters = joined.map(
    ({ name, kind, position }): Cluster => ({ name, kind, connectors: position.flatMap(take) }),
  );
  const singles = [...left].map(([index, { type }]): Cluster => ({ kind: type, connectors: take(index) }));
  // Clusters without connectors must go, because layOut would divide zero by zero for them and
  // they have no number to sort by.
  return [...clusters, ...singles].filter(({ connectors }) => connectors.length > 0).sort(byFirstConnector);
}

/**
 * Reads the number from the end of the id, so "0-30982-6" gives 6.
 */
const numberOf = ({ connectors: [first] }: Cluster) => Number(first?.id.split('-').at(-1));
const byFirstConnector = (a: Cluster, b: Cluster) => numberOf(a) - numberOf(b);

/**
 * Splits "IN 3-2" into "IN" and "2", and "HDMI 4" into "HDMI" and "4".
 */
const ALIAS = /^(.+?) (?:\d+-)?(\d+)$/;

/**
 * Gives the text that is printed at each connector. The card's own number stands above them, so "IN 3-2" is the second
 * there.
 */
function labelConnectors({ modelId, connectors = [] }: SubcardRecord): ReadonlyMap<number, string> {
  const printed = getPrintedRows(modelId) ?? [];
  const rows = [...new Set(printed.map(({ type }) => type))].flatMap((type) => labelInterfaceRow(printed, type));
  const aliases = connectors.map(({ auxiliaryInfo }) => ALIAS.exec(auxiliaryInfo.alias));
  // If all aliases share one kind, the number alone is printed. With "HDMI 1" and "DP 2" on one
  // card, the kind stays in front. An alias of another form is printed whole.
  const kinds = new Set(aliases.flatMap((match) => match?.[1] ?? []));
  const own = connectors.map(({ index, type, auxiliaryInfo: { alias } }, at): [number, string] => {
    const [, kind, number] = aliases[at] ?? [];
    if (type === InterfaceType.Fiber_100G) return [index, 'QSFP28'];
    return [index, number === undefined ? alias : kinds.size > 1 ? `${kind} ${number}` : number];
  });
  // The later entry wins in a map, so a label from the printed rows replaces the one made from the
  // alias.
  return new Map([...own, ...rows.map(({ index, label }): [number, string] => [index, label])]);
}

/** Places clusters from left to right, in as many rows as it takes. A cluster stays in one row where it fits. */
export function layOut(clusters: readonly Cluster[], width: number): { elements: PanelElement[]; height: number } {
  const most = Math.floor((width - 2 * INSET) / CELL.width);
  let [left, top] = [INSET, HEADER_HEIGHT];
  const elements = clusters.flatMap(({ name, kind, connectors }) => {
    const columns = Math.min(connectors.length, most);
    const rows = Math.ceil(connectors.length / columns);
    const size = { width: columns * CELL.width, height: rows * CELL.height };
    // A cluster at the start of a row never wraps, as a new row would give it no more room.
    if (left > INSET && left + size.width > width - INSET) [left, top] = [INSET, top + CELL.height];
    const position = { left, top };
    const isGroup = connectors.length > 1;
    // After a group of several rows, the next cluster begins a row of its own.
    left += rows > 1 ? width : size.width + (isGroup ? GROUP_GAP : 0);
    // Moves on to the last row of the group. Twelve connectors at a width of 404 take rows of nine
    // and three, so top goes from 20 to 56 and the next cluster starts at 92.
    top += (rows - 1) * CELL.height;
    const parts = connectors.map(({ id, type, label, rotate, isSelectable }, at) => {
      const inGroup = { left: (at % columns) * CELL.width, top: Math.floor(at / columns) * CELL.height };
      const others = { label: isGroup ? label : name || label, rotate, supportSelect: isSelectable };
      return connectorPart(id, type, isGroup ? inGroup : position, CELL, others);
    });
    const [first] = parts;
    if (!isGroup || !first) return parts;
    const numbers = connectors.map(({ id }) => id.split('-').at(-1)).join('-');
    // Leaves out the slot: "0-30982-2" with connectors 2 and 3 becomes "30982-2:2-3", the same for
    // this card in any slot.
    const templateId = `${first.id.split('-').slice(1).join('-')}:${numbers}`;
    return groupPart(`${first.id}:${numbers}`, kind, position, size, parts, { templateId, label: name });
  });
  // Here top is that of the last row, so one more cell is added. Without clusters the height is
  // still one cell, 36.
  return { elements, height: top + CELL.height - HEADER_HEIGHT };
}
