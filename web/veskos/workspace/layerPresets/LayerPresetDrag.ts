import type { Point } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { findLayer } from '../../device/layerRules/layerLookup';
import { logger } from '../../foundation/logging/logger';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { applyLayerPresetToLayers } from '../../layers/presets/applyLayerPreset';
import type { LayerPreset } from '../../layers/presets/layerPresetStore';
import { findPresetRefusal } from '../../layers/presets/presetRefusal';
import type { DropTarget } from '../canvas/canvasHost';
import { CanvasDrag, type DropOutlook } from '../sources/CanvasDrag';

interface PresetOutlook extends DropOutlook {
  layer?: EditorLayer;
}

/** One drag of a preset's card to a layer on the canvas. It marks the layer that a drop would change. */
export class LayerPresetDrag extends CanvasDrag<PresetOutlook> {
  constructor(private readonly preset: LayerPreset) {
    super(preset.general.name);
  }

  override move(pointer: Point): void {
    try {
      super.move(pointer);
    } catch (error) {
      logger.error('[LayerPreset] 图层预设拖拽中处理失败', error);
      this.target = undefined;
      this.end();
    }
  }

  protected planDrop(target: DropTarget): PresetOutlook {
    const layer = this.findTargetLayer(target);
    if (!layer) return { isIdle: true };
    return { layer, window: layer.window, refusal: findPresetRefusal(this.preset, layer) };
  }

  /** Applies the preset to the layer under the pointer. Where none lies, nothing happens. */
  protected carryOut(_: DropTarget, { layer }: PresetOutlook): void {
    if (!layer) return;
    applyLayerPresetToLayers({ ...this.preset, layerIds: layer }).catch((error: unknown) =>
      logger.error('[LayerPreset] 图层预设拖拽结束处理失败', error),
    );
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
