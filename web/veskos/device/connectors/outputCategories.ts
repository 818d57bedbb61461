import { InterfaceCategory } from '../../foundation/enums/interface';

/** The connectors that send a picture. An LED sender sends its own picture over fibre. */
export const OUTPUT_CATEGORIES: readonly InterfaceCategory[] = [
  InterfaceCategory.Output,
  InterfaceCategory.AUX,
  InterfaceCategory.MVR,
  InterfaceCategory.FIBERSEND,
];
