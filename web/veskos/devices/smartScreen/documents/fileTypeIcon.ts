import type { KitIconName } from '../../../../kit/controls/iconFont';

const ICONS: Readonly<Record<string, KitIconName>> = {
  doc: 'udisk-model-icon-doc',
  docx: 'udisk-model-icon-doc',
  txt: 'udisk-model-icon-txt',
  pdf: 'udisk-model-icon-pdf',
  ppt: 'udisk-model-icon-ppt',
  pptx: 'udisk-model-icon-ppt',
  xls: 'udisk-model-icon-xls',
  xlsx: 'udisk-model-icon-xls',
};

/** The extensions of the documents that the smart screen can show. */
export const DOCUMENT_EXTENSIONS = Object.keys(ICONS);

/** Gives the icon of a document by its extension, with or without the dot. */
export const fileTypeIcon = (extension: string): KitIconName =>
  ICONS[extension.replace(/^\./, '').toLowerCase()] ?? 'udisk-model-icon-Unknown';
