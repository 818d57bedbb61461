/*
 * Builds two form sections for a connector, one for colour space and one for colour depth, both
 * from the same factory. Each section takes its options from the connector's output colour state,
 * while its setting tests the chosen values against what the connector can carry and passes the
 * entries on to the matching endpoint.
 */
import { putInterfaceColorDepth, putInterfaceColorSpace } from '../../api/endpoints/interfaceTiming';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { getColourFieldState } from '../capabilities/colourFeatures';
import { interfaceSetting } from '../settings/interfaceSetting';
import { section } from '../settings/section';
import { findInterface } from './connectorLabel';
import { isInterfaceColourCarried } from './interfaceBandwidth';

type ColourField = 'colorSpace' | 'colorDepth';

/** A colour setting of one connector that is sent only when its device can carry it. */
const colourSetting = (field: ColourField, send: typeof putInterfaceColorSpace | typeof putInterfaceColorDepth) =>
  interfaceSetting(field, {
    isSingle: true,
    pace: 'end',
    async check(sn, entries) {
      const verdicts = await Promise.all(
        entries.map((entry) => {
          const record = findInterface(sn, entry.interfaceId);
          const { preset } = entry[field] as InterfaceRecord[ColourField];
          // A connector that cannot be found counts as carried, so it never blocks the others.
          return record ? isInterfaceColourCarried({ ...record, sn }, { tag: field, value: preset }) : true;
        }),
      );
      // One false verdict fails the whole batch: true, false, true gives false, while an empty
      // batch passes.
      return !verdicts.includes(false);
    },
    // The cast hides the entry type from the compiler, so each caller must pair the field with its
    // own endpoint.
    send: (entries, _seq, device) => send(entries as never, device),
  });

/** The colours of an SDI connector that shows a screen's picture beside another connector. */
export const sdiColourSpaceSection = section({
  titleId: 'sdi-colour',
  setting: colourSetting('colorSpace', putInterfaceColorSpace),
  fields: [
    {
      ...{ kind: 'select', path: 'preset', labelId: 'device-attribute-sampling' },
      options: (record) => getColourFieldState('colorSpace', record, 'output')?.options ?? [],
    },
  ],
});

export const sdiColourDepthSection = section({
  titleId: 'sdi-colour',
  setting: colourSetting('colorDepth', putInterfaceColorDepth),
  fields: [
    {
      ...{ kind: 'select', path: 'preset', labelId: 'device-attribute-bitDepth' },
      options: (record) => getColourFieldState('colorDepth', record, 'output')?.options ?? [],
    },
  ],
});
