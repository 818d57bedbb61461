// The names and pictures of connectors on this page. What is the same on the console comes from there.
import { SIGNAL_STATE_NAMES } from '../../veskos/foundation/tables/interfaceIcons';
import { InterfaceCategory, InterfaceLinkType } from './enums';

export { INTERFACE_CATEGORY as INTERFACE_ICON_GROUP } from '../../veskos/foundation/tables/interfaceIcons';
export { INTERFACE_TYPE_NAME } from '../../veskos/foundation/tables/interfaceTypeNames';

/** Names by number. Devices may report widths without a name here. */
type Names = Readonly<Partial<Record<number, string>>>;

const LINK_8K = 3;

/** How much of a picture a connector carries, in the short words of a source's picture. */
export const LINK_TYPE_NAME: Names = {
  [InterfaceLinkType.SL]: 'SL',
  [InterfaceLinkType.DL]: 'DL',
  [InterfaceLinkType._4k]: '4K',
  [LINK_8K]: '8K',
  [InterfaceLinkType.invalid]: 'invalid',
};

export const SIGNAL_STATE_NAME: Names = SIGNAL_STATE_NAMES;

/**
 * The logical groups of connectors have the names of their members. The two kinds of net port are shown without one.
 */
export const LOGIC_GROUP_NAME: Names = {
  ...Object.fromEntries(
    Object.entries(InterfaceCategory).flatMap(([name, value]) => (typeof value === 'number' ? [[value, name]] : [])),
  ),
  [InterfaceCategory.SDI]: '12G-SDI',
  [InterfaceCategory.SixTeenNetPort]: '',
  [InterfaceCategory.TwentyNetPort]: '',
};
