import { LayerEditorStore } from './layerEditorStore';

interface LayersReply {
  sn: string;
  data: readonly { layerId: number; components?: readonly { componentId: number }[] }[] | undefined;
}

/** Selects what a request has made: the boxes of an OSD if there are any, else the layers. */
export function applyLayerSelectReply({ sn, data = [] }: LayersReply): void {
  const { setSelectedComponentIds, setSelectedLayerIdData } = LayerEditorStore.getState();
  const componentIds = data.flatMap(({ components = [] }) => components.map(({ componentId }) => componentId));
  if (componentIds.length > 0) {
    setSelectedComponentIds(componentIds);
    setSelectedLayerIdData([]);
  } else if (data.length > 0) {
    setSelectedLayerIdData(data.map(({ layerId }) => ({ id: layerId, sn })));
  }
}
