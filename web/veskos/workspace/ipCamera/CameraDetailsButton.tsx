import { Cctv } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { getIpcStreamDetail } from '../../api/endpoints/station';
import { LayerSourceType } from '../../foundation/enums/source';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';

const CAMERA_TYPES: readonly LayerSourceType[] = [LayerSourceType.IPC, LayerSourceType.IPCSplice];

/** For a layer that shows an IP camera. Opens the window about it. */
export function CameraDetailsButton({ layer: { sn, layerId, source } }: { layer: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const setIpcDecodeInfo = useEditorStore((store) => store.setIpcDecodeInfo);
  const [isAsking, setAsking] = useState(false);
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  const { sourceType, sourceId } = source.general;
  if (!CAMERA_TYPES.includes(sourceType)) return null;

  async function open(): Promise<void> {
    setAsking(true);
    const reply = await getIpcStreamDetail(layerId, sourceId, { sn });
    // The operator has turned to something else, which a late window would cover.
    if (!isShown.current) return;
    setAsking(false);
    if (isSuccess(reply)) setIpcDecodeInfo({ ...reply.data, sn });
    else tellRefusal(sn, reply);
  }

  return (
    <div className="remote-control">
      <KitButton size="small" icon={<Cctv size={16} aria-hidden />} loading={isAsking} onClick={() => void open()}>
        {formatMessage({ id: 'ipc-camera-details' })}
      </KitButton>
    </div>
  );
}
