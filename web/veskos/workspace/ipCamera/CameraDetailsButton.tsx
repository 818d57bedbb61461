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

/** Opens the window about the IP camera that a layer shows. */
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
    const reply = await getIpcStreamDetail({ sourceId, layerId }, { sn });
    // The operator may have turned to something else meanwhile, which a late window would cover.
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
