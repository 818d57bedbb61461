import type { DeviceXmlReader } from '../utils/xml/readers';

/** What the names of a card's connectors begin with in this slot. Empty when the description names nothing. */
export const getSubcardPrefix = (slots: DeviceXmlReader | undefined, moduleId: number, slotIndex: number): string =>
  slots?.find('Slot', slotIndex, 'Index')?.find('Subcards.Subcard', moduleId, 'ModuleId')?.text('Prefix') ?? '';
