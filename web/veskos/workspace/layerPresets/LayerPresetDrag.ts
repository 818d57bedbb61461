import type { Point } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { findLayer } from '../../device/layerRules/layerLookup';
import { logger } from '../../foundation/logging/logger';
import { nameLayer } from '../../layers/actions/layerRefs';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { applyLayerPresetToLayers } from '../../layers/presets/applyLayerPreset';
import type { LayerPreset } from '../../layers/presets/layerPresetStore';
import { findPresetRefusal } from '../../layers/presets/presetRefusal';
import { canvasHostAtom, type DropTarget, dropPreviewAtom } from '../canvas/canvasHost';
import { isOtherLayerThere } from '../sources/isDropOvertaken';
import { setDragBoxStyle } from '../sources/sourcePanelStore';

const BOX_SIZE = { width: 60, height: 36 };

/** One drag of a preset's card to a layer on the canvas. It marks the layer that a drop would change. */
export class LayerPresetDrag {
  private pointer: Point = { x: 0, y: 0 };
  private layer?: EditorLayer;
  private layerName?: string;

  constructor(private readonly preset: LayerPreset) {}

  move(pointer: Point): void {
    try {
      this.follow(pointer);
    } catch (error) {
      logger.error('[LayerPreset] 图层预设拖拽中处理失败', error);
      this.layer = undefined;
      this.end();
    }
  }

  /** Applies the preset to the layer under the pointer. Where none lies, nothing happens. */
  drop(pointer: Point): void {
    const marked = isEqual(pointer, this.pointer) ? this.layerName : undefined;
    this.move(pointer);
    const { preset, layer, layerName } = this;
    this.end();
    if ((marked && isOtherLayerThere(marked, layerName)) || !layer) return;
    applyLayerPresetToLayers({ ...preset, layerIds: layer }).catch((error: unknown) =>
      logger.error('[LayerPreset] 图层预设拖拽结束处理失败', error),
    );
  }

  end(): void {
    dropPreviewAtom.set(undefined);
    setDragBoxStyle(undefined);
  }

  private follow(pointer: Point): void {
    const { preset } = this;
    this.pointer = pointer;
    const target = canvasHostAtom.get()?.findDropTarget(pointer);
    this.layer = target && this.findTargetLayer(target);
    this.layerName = this.layer && nameLayer(this.layer);
    const reason = this.layer && findPresetRefusal(preset, this.layer);
    const isAllowed = Boolean(this.layer) && !reason;
    const mark = target && this.layer && { ...this.layer.layerIdObj, guid: target.guid, window: this.layer.window };
    dropPreviewAtom.set(mark && { guid: mark.guid, sceneType: mark.sceneType, window: mark.window, isAllowed });
    setDragBoxStyle({ ...pointer, ...BOX_SIZE, name: preset.general.name, isAllowed, reason });
  }

  /**
   * Finds the front layer at a place. A picture across two devices consists of two layers in one place, and the one of
   * the preset's own device is meant.
   */
  private findTargetLayer({ layer: key, guid, sceneType }: DropTarget): EditorLayer | undefined {
    const { layerList } = useEditorStore.getState();
    const front = key && findLayer(layerList, { sn: key.sn, layerId: key.id });
    if (!front || front.sn === this.preset.sn) return front;
    const isTwin = ({ sn, layerIdObj, window, source }: EditorLayer) =>
      sn === this.preset.sn &&
      layerIdObj.screenGuid === guid &&
      layerIdObj.sceneType === sceneType &&
      isEqual(window, front.window) &&
      isEqual(source.general.sourceName, front.source.general.sourceName);
    return layerList.find(isTwin) ?? front;
  }
}
