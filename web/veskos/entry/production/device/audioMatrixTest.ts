import { describeRefusal } from '../../../api/changes/tellRefusal';
import { fetchAudioMatrixDetail, setAudioMatrixMapping } from '../../../api/endpoints/audioMatrix';
import { toWholeMatrix } from '../../../device/audio/crosspoints';
import { isDanteInterface } from '../../../device/connectors/interfaceState';
import { InterfaceType } from '../../../foundation/enums/interface';
import { OnOff } from '../../../foundation/enums/screen';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../../foundation/stores/readDeviceSections';
import type { AudioMatrix } from '../../../foundation/types/interfaceAudio';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { checkCards } from './cardChecks';
import { untilDeviceIsLoaded } from './followDevice';

const ANALOGUE_TYPES = [InterfaceType.audio_in, InterfaceType.audio_out];

const listDanteIds = (sn: string) =>
  readDeviceInterfaceList(sn)
    .filter(isDanteInterface)
    .map(({ interfaceId }) => interfaceId);

/** The analogue connectors of a device. Not every model has any. */
const listAnalogueIds = (sn: string) =>
  readDeviceInterfaceList(sn)
    .filter(({ type }) => ANALOGUE_TYPES.includes(type))
    .map(({ interfaceId }) => interfaceId);

/**
 * Whether a row or column of the audio matrix is of one of these connectors, whose id is the fourth part of its header.
 */
const isOf = (ids: readonly number[]) => (header: string) => ids.includes(Number(header.split(',')[3]));

/** Feeds every column from the next row. With fewer rows than columns, these begin anew. */
export const feedColumns = (rows: readonly string[], columns: readonly string[]) =>
  columns.flatMap((columnHeader, at) => {
    const rowHeader = rows[at % rows.length];
    return rowHeader === undefined ? [] : [{ columnHeader, rowHeader, mappingEnable: OnOff.on }];
  });

const TEXTS = {
  dante: {
    setUpId: 'production-dante-config-in-progress',
    mappedId: 'production-dante-mapping-success-testing',
    failedId: 'production-dante-mapping-fail-check-log',
    emptyId: 'production-dante-data-exception',
  },
  analogue: {
    setUpId: 'production-audio-config-in-progress',
    mappedId: 'production-audio-mapping-success-testing',
    failedId: 'production-audio-mapping-fail-check-log',
    emptyId: 'production-audio-data-exception',
  },
} as const;

/** Leads the sound that comes in through one kind of connector out again. */
async function mapSound(run: TestRun<never>, kind: keyof typeof TEXTS, feeds: ReturnType<typeof feedColumns>) {
  const { sn, tell, note, change, fail } = run;
  const { setUpId, mappedId, failedId, emptyId } = TEXTS[kind];
  tell(setUpId);
  if (feeds.length === 0) fail(formatProductionText({ id: emptyId }));
  const failure = await change(() => setAudioMatrixMapping(feeds, { sn }));
  if (failure) {
    note(describeRefusal(failure));
    fail(formatProductionText({ id: failedId }));
  }
  tell(mappedId);
}

async function readMatrix({ sn, need }: TestRun<never>): Promise<AudioMatrix> {
  return toWholeMatrix(await need(fetchAudioMatrixDetail({ nodeId: readDeviceBaseInfo(sn)?.nodeId ?? 0 }, { sn })));
}

/**
 * The test of the audio matrix: sound from a Dante input leaves through all that is not analogue, and analogue sound
 * through its own outputs.
 */
export const audioMatrixTest = productionTest<never>({
  key: 'audioMatrix',
  titleId: 'production-menu-dante',
  stepIds: ['production-dante-step1', 'production-dante-step2', 'production-dante-step3'],
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  isOffered: ({ sn }) => listDanteIds(sn).length + listAnalogueIds(sn).length > 0,
  cables: 2,
  async run(run) {
    const { sn, tell } = run;
    await untilDeviceIsLoaded(run);
    await checkCards(run);
    const [isDante, isAnalogue] = [isOf(listDanteIds(sn)), isOf(listAnalogueIds(sn))];
    const hasBoth = listDanteIds(sn).length > 0 && listAnalogueIds(sn).length > 0;
    if (hasBoth) tell('production-dante-audio-config-loading');
    const { rowHeader, columnHeader } = await readMatrix(run);
    if (listDanteIds(sn).length > 0) {
      const columns = columnHeader.filter((header) => !isAnalogue(header));
      await mapSound(run, 'dante', feedColumns(rowHeader.filter(isDante), columns));
    }
    if (listAnalogueIds(sn).length > 0) {
      await mapSound(run, 'analogue', feedColumns(rowHeader.filter(isAnalogue), columnHeader.filter(isAnalogue)));
    }
  },
});
