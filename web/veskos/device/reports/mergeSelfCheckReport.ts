import type { SelfCheckInfo } from '../../foundation/types/deviceMaintenance';

type Part = SelfCheckInfo['parts'][number];

/**
 * Adds a self-check report to the stored self-check. A device reports card by card, so everything that a report leaves
 * out stays.
 */
export function mergeSelfCheckReport(old: SelfCheckInfo | undefined, reported: SelfCheckInfo): SelfCheckInfo {
  const parts = new Map(old?.parts.map((part) => [part.slotId, part]));
  for (const part of reported.parts) parts.set(part.slotId, mergePart(parts.get(part.slotId), part));
  return { ...old, ...reported, parts: [...parts.values()] };
}

function mergePart(old: Part | undefined, reported: Part): Part {
  const all = [...(old?.section ?? []), ...reported.section];
  const sections = new Map(all.map((section) => [`${section.type}-${section.index}-${section.name}`, section]));
  return { ...old, ...reported, section: [...sections.values()] };
}
