import { expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A } from '../../../../tests/support/showBench';
import { AudioSourceKind } from '../../foundation/enums/audio';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { updateDeviceLayerList } from '../../layers/changeLayers';
import { getScreenPgmAudioLabel, listAudioOptions, listChosenValues } from './screenAudioOptions';

const { PVW, PGM } = RegionFlag;
const { follow, audioIn, layer } = AudioSourceKind;
const { normal, fill } = LayerTypeBit;

test('inputs stand in the order of their labels, and sound as long as their backup does', async () => {
  await startLiveScreens();
  const interfaces = readDeviceInterfaceList(A);
  const ask = (backup: Partial<SourceBackupRecord>[], known = interfaces, enable = OnOff.on) =>
    listAudioOptions(
      {
        sn: A,
        layers: [],
        interfaces: known.toReversed(),
        description: readDeviceXml(A),
        sourceBackup: { enable, backup: backup as SourceBackupRecord[] },
      },
      PGM,
      formatMessage,
    );
  const options = ask([]);
  expect(options.map(({ source }) => source.type)).toEqual([audioIn, ...Array(12).fill(follow)]);
  expect(options.slice(1).map(({ source }) => source.id)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]);
  const unlabelled = interfaces.map((one) => ({ ...one, auxiliaryInfo: { ...one.auxiliaryInfo, alias: '' } }));
  const readLabels = (list: typeof options) => list.map(({ label }) => label).sort();
  expect(readLabels(ask([], unlabelled))).toEqual(readLabels(options));

  // Nothing is plugged into the lectern's input, so the first camera stands in for it.
  const input = LayerSourceType.input as const;
  const pair = { primarySourceId: 11, primarySourceType: input, backupSourceId: 1, backupSourceType: input } as const;
  const hasSignal = (usingSourceId: number, enable = OnOff.on) =>
    ask([{ ...pair, usingSourceId, usingSourceType: input }], interfaces, enable).find(({ source }) => source.id === 11)
      ?.hasSignal;
  expect([hasSignal(11), hasSignal(1), hasSignal(1, OnOff.off)]).toEqual([false, true, false]);
});

test('a layer sounds with its input, also when it shows only a part of that', async () => {
  await startLiveScreens();
  const interfaces = readDeviceInterfaceList(A);
  const crop = interfaces.flatMap(({ crops }) => crops)[0] ?? expect.unreachable();
  const [layer] = readDeviceLayerList(A).filter(({ layerIdObj }) => layerIdObj.sceneType === PGM);
  const hasSignal = (sourceType: LayerSourceType, sourceId: number) => {
    const source = { ...layer?.source, general: { sourceType, sourceId } } as LayerRecord['source'];
    const layers = layer ? [{ ...layer, source }] : [];
    const supply = { sn: A, layers, interfaces, description: readDeviceXml(A), sourceBackup: undefined };
    return listAudioOptions(supply, PGM, formatMessage)[0]?.hasSignal;
  };
  const { input, crop: part, PGM: programme } = LayerSourceType;
  expect([hasSignal(input, 1), hasSignal(part, crop.cropId)]).toEqual([true, true]);
  // Nothing is plugged into input 11, and a screen may have the number of an input.
  expect([hasSignal(input, 11), hasSignal(programme, 1)]).toEqual([false, false]);
});

test('a layer on air is named, also as the fill of a cut', async () => {
  await startLiveScreens();
  const { layerId, serial } =
    readDeviceLayerList(A).find(({ layerIdObj }) => layerIdObj.sceneType === PGM && layerIdObj.type === normal) ??
    expect.unreachable();
  const read = () => getScreenPgmAudioLabel({ sn: A, type: layer, id: layerId, sceneType: PGM }, formatMessage);
  expect(read()).toBe(`Layer${serial}`);
  updateDeviceLayerList(A, (layers) =>
    layers.map((one) => (one.layerId === layerId ? { ...one, layerIdObj: { ...one.layerIdObj, type: fill } } : one)),
  );
  expect(read()).toBe(`Layer${serial}`);
});

test('a single source counts for every scene, and several each for their own', () => {
  const source = (id: number, sceneType: RegionFlag) => ({ type: follow, id, sceneType });
  expect(listChosenValues([source(3, PGM)], PVW)).toEqual([`${follow}:3:${PVW}`]);
  expect(listChosenValues([source(3, PGM), source(4, PVW)], PVW)).toEqual([`${follow}:4:${PVW}`]);
});
