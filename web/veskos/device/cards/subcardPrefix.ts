import type { DeviceXmlReader } from '../utils/xml/readers';

/** Gives how the names of a card's connectors begin in this slot. The text is empty when the description has none. */
export const getSubcardPrefix = (slots: DeviceXmlReader | undefined, moduleId: number, slotIndex: number): string =>
  slots?.find('Slot', slotIndex, 'Index')?.find('Subcards.Subcard', moduleId, 'ModuleId')?.text('Prefix') ?? '';
