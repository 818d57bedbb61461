// What lies behind all layers of a screen: whether it is on, and its colour. Its picture is a source like any other.

import { putLayersSource, putLayersSwitch } from '../../api/endpoints/layers';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { LayerSourceType } from '../../foundation/enums/source';
import type { KeyColour } from '../../foundation/types/inputPicture';
import type { LayerSource } from '../../foundation/types/layer';
import { findBarOfBackground } from '../lookups/editBars';
import { layerSetting } from './layerSetting';

/** How long a colour rests before the next one is sent while the operator drags in the picker. */
const SOLID_BKG_CHANGE_WAIT = 100;

const SOLID_COLOUR = { sourceId: 0, sourceType: LayerSourceType.solidColorBKG };

export const backgroundSwitchSetting = layerSetting('enable', {
  pace: 'end',
  findBar: findBarOfBackground,
  send: (entries, _seq, device) => putLayersSwitch(entries, device),
});

export const backgroundSourceSetting = layerSetting('source', {
  tag: DeviceReportTag.layerSourceTag,
  pace: { everyMs: SOLID_BKG_CHANGE_WAIT },
  send: (entries, seq, device) =>
    putLayersSource(
      entries.map(({ layerId, source: { general, colorInfo } }) => ({
        layerId,
        ...device,
        source: { general: { sourceId: general.sourceId, sourceType: general.sourceType }, colorInfo },
      })),
      device,
      seq,
    ),
});

export const toSolidColour = ({ R, G, B }: KeyColour): LayerSource => ({
  general: { ...SOLID_COLOUR, sourceName: '' },
  primary: SOLID_COLOUR,
  colorInfo: { R, G, B },
});
