/*
 * Derives the flash areas from the cabinets' factory data, the coefficient types and the given
 * modules. The user area is in every result and comes first, and the other two follow in a fixed
 * order.
 */
import { CorrectionCoefficientType, CorrectionFlashArea } from '../../foundation/enums/cabinets';
import type { CabinetModule, CabinetRecord, FactoryDataKind } from '../../foundation/types/cabinet';

/** The areas of the cabinets' memory that a save of these coefficients writes to. */
export function getCorrectionFlashAreas(
  cabinets: readonly Partial<CabinetRecord>[],
  coefficientTypes: readonly CorrectionCoefficientType[],
  modules: readonly CabinetModule[] = [],
): CorrectionFlashArea[] {
  const carry = (kind: FactoryDataKind) => cabinets.some((cabinet) => cabinet.cabinetCorrectionParam?.[kind]);
  // Multilayer and low-gray data count only when their own coefficient type is saved. Chroma data
  // counts whatever the types are.
  const hasFactoryData =
    (coefficientTypes.includes(CorrectionCoefficientType.FullGrayCoefficient) && carry('factoryMultilayer')) ||
    (coefficientTypes.includes(CorrectionCoefficientType.LowGrayCoefficient) && carry('factoryLowGray')) ||
    carry('factoryChroma');

  const moduleIds = new Set(modules.map(({ moduleID }) => moduleID));
  // The flag and the module must meet in the same cabinet. Without modules the id set is empty and
  // nothing matches.
  const hasWritableModule = cabinets.some(
    ({ cabinetBaseInfo, cabinetModules }) =>
      cabinetBaseInfo?.functionTable?.moduleFlash && cabinetModules?.some(({ moduleID }) => moduleIds.has(moduleID)),
  );

  const areas = [CorrectionFlashArea.FlashUserArea];
  if (hasFactoryData) areas.push(CorrectionFlashArea.FlashFactoryArea);
  if (hasWritableModule) areas.push(CorrectionFlashArea.FlashLightBorder);
  return areas;
}
