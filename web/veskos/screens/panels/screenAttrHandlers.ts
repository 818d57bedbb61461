import type { Size } from '../../../common/geometry/shapes';
import { ScreenAttrKey } from '../../foundation/enums/screen';
import { resetFusionArea, selectFusionArea } from '../blending/selectSeams';
import { renameScreen } from '../lifecycle/renameScreen';
import { startEditScreen } from '../lifecycle/saveScreen';
import { cropOutput } from '../mosaic/cropOutput';
import { syncScreenEdid } from '../mosaic/syncScreenEdid';

interface Named {
  guid: string;
  name: string;
}

const rename = ({ guid, name }: Named) => renameScreen(guid, name);
const edit = ({ guid }: Pick<Named, 'guid'>) => startEditScreen(guid);

/**
 * What the operator can do with a screen in its attributes besides changing settings. The sections only say what was
 * done, so that this one place decides what follows, on whichever page they stand.
 */
const HANDLERS = {
  [ScreenAttrKey.screenName]: rename,
  [ScreenAttrKey.superScreenName]: rename,
  [ScreenAttrKey.screenEdit]: edit,
  [ScreenAttrKey.superScreenEdit]: edit,
  [ScreenAttrKey.AOIData]: cropOutput,
  [ScreenAttrKey.timingSetting]: ({ guid, ...size }: Size & { guid: string }) => syncScreenEdid(guid, size),
  [ScreenAttrKey.edgeBlendingAdvancedGetCurrentArea]: selectFusionArea,
  [ScreenAttrKey.edgeBlendingAdvancedResetAreaPosition]: resetFusionArea,
} satisfies { readonly [Key in ScreenAttrKey]?: (payload: never) => unknown };

type Handlers = typeof HANDLERS;

export function emitScreenAttr<Key extends keyof Handlers>(
  key: Key,
  payload: Parameters<Handlers[Key]>[0],
): ReturnType<Handlers[Key]> {
  return (HANDLERS[key] as (given: typeof payload) => ReturnType<Handlers[Key]>)(payload);
}
