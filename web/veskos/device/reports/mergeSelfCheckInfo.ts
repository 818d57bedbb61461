import type { ModelId } from '../../foundation/enums/device';
import type { SelfCheckInfo } from '../../foundation/types/deviceMaintenance';

type Part = SelfCheckInfo['parts'][number];

/** Adds the reported sections to the stored ones. A section that is known keeps its place, and a new one comes last. */
export function mergeSections(stored: Part | undefined, reported: Part): Part {
  const all = [...(stored?.section ?? []), ...reported.section];
  const sections = new Map(all.map((section) => [`${section.type}-${section.index}-${section.name}`, section]));
  return { ...stored, ...reported, section: [...sections.values()] };
}

/**
 * Adds a self-check report to the stored self-check. A device reports card by card, so everything that a report leaves
 * out stays.
 */
export function mergeSelfCheckInfo(
  stored: SelfCheckInfo | undefined,
  reported: SelfCheckInfo,
  modelId: ModelId | undefined,
): SelfCheckInfo {
  const parts = new Map(stored?.parts.map((part) => [part.slotId, part]));
  for (const part of reported.parts) parts.set(part.slotId, mergeSections(parts.get(part.slotId), part));
  const merged = stored ? { ...stored, ...reported } : { ...reported, modelId: modelId ?? reported.modelId };
  return { ...merged, parts: [...parts.values()] };
}
