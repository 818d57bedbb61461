// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { beforeEach, expect, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';

// Replaces the logger by an automatic mock, so the warning that a failed read passes to
// logger.warn goes nowhere.
vi.mock('../../foundation/logging/logger');

/**
 * The path is relative to the working directory, so the tests that use it have to be started from
 * the root of the repository.
 */
const shipped = (name: string) => readFileSync(`web/veskos/public/config/uiFeature/${name}`, 'utf8');

/**
 * Models 1 and 2 share one AUX name, 3 has its own and 4 has none. In a replacement text, $& would
 * stand for the matched text, so this name shows whether names are passed on literally.
 */
const FEATURES = `<?xml version="1.0"?><Features>
  <FlexScreen Support="1" Value="FLEX"><ModelId>1</ModelId></FlexScreen>
  <AuxName Value="Monitor $&"><ModelId>1</ModelId><ModelId>2</ModelId></AuxName>
  <AuxName Value="Stage"><ModelId>3</ModelId></AuxName>
</Features>`;

/** Answers the next requests for a feature file, each by another text, and all later ones by the last. */
function serve(...answers: [text: string, status?: number][]) {
  const fetched = vi.fn(async () => {
    // Answers are used up from the front until one is left, and that one stays. The URL is
    // ignored, so answers must be given in the order in which the files are requested.
    const [text, status = 200] = (answers.length > 1 ? answers.shift() : answers[0]) ?? [''];
    // Each request needs a new Response, since a body can be read only once.
    return new Response(text, { status });
  });
  vi.stubGlobal('fetch', fetched);
  return fetched;
}

/** Opens a new page for each test, since the features are kept for as long as a page lives. */
async function openPage() {
  // Both imports follow the same reset, so they share one new auxNames module. Names that
  // loadCardTypeConfigs stores are therefore seen by the functions of that module.
  vi.resetModules();
  return { ...(await import('./deviceFeatures')), ...(await import('./auxNames')) };
}

beforeEach(() => void vi.unstubAllGlobals());

test('flexible screens are asked for by model, in a file that is read once', async () => {
  const page = await openPage();
  const fetched = serve([FEATURES]);
  // All three calls start before the file has arrived and wait for the same running read, hence
  // the single request. The text '1' matches the number 1, because ids are compared as strings.
  expect(await Promise.all([1, '1', 2].map(page.getFlexScreenName))).toEqual(['Flex', 'Flex', null]);
  expect(fetched).toHaveBeenCalledTimes(1);
});

// Each case breaks one condition of getFlexScreenName: Support is not '1', Value is missing, or no
// model is listed.
test.for([
  ['switched off', '<Features><FlexScreen Support="0" Value="a"><ModelId>1</ModelId></FlexScreen></Features>'],
  ['without a name', '<Features><FlexScreen Support="1"><ModelId>1</ModelId></FlexScreen></Features>'],
  ['without models', '<Features><FlexScreen Support="1" Value="a"/></Features>'],
])('flexible screens that are %s have no name', async ([, text = '']) => {
  const page = await openPage();
  serve([text]);
  expect(await page.getFlexScreenName(1)).toBeNull();
});

test('an unreadable file means no features, and is read again at the next question', async () => {
  const page = await openPage();
  // The first four answers leave the stored features null: a failed request, broken XML, another
  // root and an empty root. The finished read is forgotten each time, so the fifth call fetches
  // again and gets the full file.
  serve(['Not found', 404], ['<Features><FlexScreen'], ['<Other/>'], ['<Features/>'], [FEATURES]);
  for (let attempt = 1; attempt <= 4; attempt++) expect(await page.loadDeviceFeatures()).toBeNull();
  expect(await page.loadDeviceFeatures()).toMatchObject({ FlexScreen: { ModelId: [1] } });
});

test('a model may call its AUX screens otherwise', async () => {
  const page = await openPage();
  serve([FEATURES]);
  // The translator passed in gives back only the name it receives, so the result is the AUX name
  // chosen for the model.
  const say = (modelId?: number) =>
    page.formatAuxMessage((_, values) => String(values?.auxName), 'aux-layer-not-in-screen', modelId);
  // The name is still the default here, as only loadCardTypeConfigs fills the custom names.
  expect(say(2)).toBe('AUX');
  await page.loadCardTypeConfigs([1, 2, 3, 4]);
  expect([1, 2, 3, 4, undefined].map(say)).toEqual(['Monitor $&', 'Monitor $&', 'Stage', 'AUX', 'AUX']);

  const ofType = (type: ScreenType) => ({ sn: 'A', screenIdObj: { type } });
  // A custom name needs both an AUX screen and a model that has one.
  expect(page.hasCustomAuxName(ofType(ScreenType.AUX), 3)).toBe(true);
  expect(page.hasCustomAuxName(ofType(ScreenType.AUX), 4)).toBe(false);
  expect(page.hasCustomAuxName(ofType(ScreenType.normal), 3)).toBe(false);
  // Only the whole words Aux and AUX are replaced. Lower case aux and the longer word stay.
  expect(page.applyAuxAlias('Aux AUX aux Auxiliary', 3)).toBe('Stage Stage aux Auxiliary');
});

test('the files that come with the console can be read', async () => {
  const { UiFeatureXmlParser } = await import('./UiFeatureXmlParser');
  const parser = await UiFeatureXmlParser.getInstance();
  serve([shipped('deviceFeatures.xml')], [shipped('cardFeatures.xml')]);
  expect(await parser.parseFromUiFeature('deviceFeatures.xml')).toMatchObject({
    Features: { FlexScreen: { Support: '1', ModelId: [30006] }, NewTestPattern: { ModelId: [30006] } },
  });
  expect(await parser.parseFromUiFeature('cardFeatures.xml')).toMatchObject({
    subcardnames: {
      SubcardName: [
        { type: 'input', ModelId: [30976, 30985] },
        { type: 'output', ModelId: [31040] },
      ],
    },
    subcardAttribute: { NewInterlaced: { ModelId: [30985, 31492] } },
  });
});

test('cards are offered by name for their type, in the files that come with the console', async () => {
  const { ensureInputSubcardModel, getTypedSubcardNames } = await import('./cardFeatures');
  const named = (name: string) => `<Subcards><Subcard><Name en="${name}" zh_CN="卡"/></Subcard></Subcards>`;
  const description = describedBy({
    'subcard/inputcard/30976.xml': named('Input card'),
    'subcard/outputcard/31040.xml': named('Output card'),
  });
  serve([shipped('cardFeatures.xml')]);
  // 31040 is listed in the file as an output card, so asking for inputs leaves it out. The type
  // matches in either case.
  const ask = (type: string) => getTypedSubcardNames([31040, 30976], description, type, 'en-US');
  expect(await ask('INPUT')).toEqual([{ modelId: 30976, name: 'Input card' }]);
  expect(await ask('power')).toEqual([]);
  serve(['Not found', 404]);
  // The file was read successfully just before, yet the failed request now gives an empty list, so
  // the earlier content is not reused.
  expect(await ask('input')).toEqual([]);

  // Spreading copies only the references, so the function adds to the same arrays that are checked
  // below.
  const lists = { allSubcardListInfo: [], allCardsXmlData: { input: [30976] } };
  const choices = { ...lists, consume: description, deviceLang: 'en-US', inputPrefix: 'IN ' };
  ensureInputSubcardModel({ ...choices, modelId: ModelId.Morv });
  expect(lists.allSubcardListInfo).toEqual([]);
  // The second call must not add model 30985 again.
  for (let time = 1; time <= 2; time++) ensureInputSubcardModel({ ...choices, modelId: ModelId.Fyrn3 });
  expect(lists).toEqual({
    allSubcardListInfo: [{ modelId: 30985, name: '', type: 'input' }],
    allCardsXmlData: { input: [30976, 30985] },
  });
});
