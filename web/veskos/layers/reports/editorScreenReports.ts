import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import { dropWhere, putItems } from '../../device/reports/listChanges';
import { changesSection, withBody } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { LayerEditorStore } from '../layerEditorStore';

const RESOURCES = listOf({
  screenGuid: v.string(),
  screenId: id,
  resources: listOf({
    sceneType: id,
    subcards: listOf({ slotId: id, totalCount: id, usedCount: id, mainUsedCount: v.optional(id, 0) }),
  }),
});

const AUDIO = listOf({
  screenGuid: v.string(),
  audio: v.object({ volume: v.number(), isMute: id, source: v.nullish(listOf({ type: id, id, sceneType: id }), []) }),
});

/** The panel edits the preview. A screen without one shows its programme. */
function updateAudioPanel(entries: v.InferOutput<typeof AUDIO>): void {
  const { screenAudioSetting: panel, setScreenAudioSetting } = LayerEditorStore.getState();
  const audio = entries.find(({ screenGuid }) => screenGuid === panel?.guid)?.audio;
  if (!panel || !audio) return;
  const previewed = audio.source.filter(({ sceneType }) => sceneType === RegionFlag.PVW);
  const [sources, region] = previewed.length > 0 ? [previewed, RegionFlag.PVW] : [audio.source, RegionFlag.PGM];
  const outputValue = sources.map((source) => `${source.type}:${source.id}:${region}`);
  setScreenAudioSetting({ ...panel, value: audio.volume, muted: Boolean(audio.isMute), outputValue });
}

/** What the editor keeps of screens besides their records. */
export const editorScreenReportHandlers: ReportHandlers = {
  [Tag.tag071202]: changesSection(Key.screenResources, RESOURCES, (old = [], screens) =>
    putItems(old, 'screenId', screens),
  ),
  [Tag.deleteNormalScreenTag]: changesSection(
    Key.screenResources,
    listOf({ guid: v.string() }),
    (old, gone) => old && dropWhere(old, ({ screenGuid }) => gone.some(({ guid }) => guid === screenGuid)),
  ),
  [Tag.screenAudioTag]: withBody(AUDIO, updateAudioPanel),
};
