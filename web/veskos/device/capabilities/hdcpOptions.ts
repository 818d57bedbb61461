import { HdcpMode } from '../../foundation/enums/colour';
import type { InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import type { Description } from '../utils/xml/readers';

export interface HdcpOption {
  key: HdcpMode;
  /** The name of the protocol. Off has a text of its own in each language. */
  label?: string;
}

export const HDCP_OPTIONS: readonly HdcpOption[] = [
  { key: HdcpMode.off },
  { key: HdcpMode.HDCP_1_4, label: 'HDCP 1.4' },
  { key: HdcpMode.HDCP_1_3, label: 'HDCP 1.3' },
  { key: HdcpMode.HDCP_2_2, label: 'HDCP 2.2' },
];

/** Gives the protection that connectors of this type and category can put on their picture. */
export function getHdcpOptions(
  description: Description,
  type: InterfaceType | undefined,
  category: InterfaceCategory | undefined,
): HdcpOption[] {
  if (type === undefined || category === undefined) return [];
  // The modes lie inside a `Type` element, or beside it if `Type` is an attribute.
  const accepted = (description?.connector(type)?.list('HDCP.Interface') ?? []).flatMap((entry) => {
    const ownType = entry.text('Type');
    const isMeant = (ownType ?? entry.text('Type.Value')) === String(category);
    return isMeant ? entry.numbers(ownType === undefined ? 'Type.Enum' : 'Enum') : [];
  });
  return HDCP_OPTIONS.filter(({ key }) => accepted.includes(key));
}
