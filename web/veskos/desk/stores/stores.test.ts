import { beforeEach, expect, test } from 'vitest';
import { ConsoleModelTag as Tag } from '../../foundation/enums/messages';
import { useBizModelStore } from './bizModelStore';
import { PLUGIN_MODEL_DEFAULTS, PlugInModelTag, plugInModel } from './plugInModel';
import { resolveProjectIdentify } from './resolveProjectIdentify';

const { setter, retSetModel, bumpXmlCacheVersion, setCurrentVirtualRoute } = useBizModelStore.getState();
const items = (...ids: string[]) => ids.map((id) => ({ id }));

beforeEach(() => useBizModelStore.setState(useBizModelStore.getInitialState(), true));

test.for([
  [Tag.presetTag, items('10', '9', '100'), { presetListModel: items('9', '10', '100') }],
  [Tag.fullDataTag, { 400: items('1'), 500: items('10', '9') }, { presetListModel: items('10', '9') }],
  [Tag.customTag, { identify: 'show' }, { engineData: { identify: 'show' } }],
  [Tag.layerTag, items('1'), {}],
] as const)('an update under the tag %s', ([tag, data, changed]) => {
  setter({ tag, data });
  expect(useBizModelStore.getState()).toEqual({ ...useBizModelStore.getInitialState(), ...changed });
});

test('a reset forgets the project, and keeps what belongs to the desk', () => {
  setter({ tag: Tag.engineCommonDataTag, data: { identify: 'show' } });
  bumpXmlCacheVersion();
  setCurrentVirtualRoute('/keys');
  expect([resolveProjectIdentify(0), resolveProjectIdentify('')]).toEqual(['0', 'show']);
  retSetModel();
  expect(resolveProjectIdentify()).toBeUndefined();
  expect(useBizModelStore.getState()).toMatchObject({ xmlCacheVersion: 1, currentVirtualRoute: '/keys' });
});

test('the companion model takes what has a tag, and a reset leaves what is under way', () => {
  const { plugInSetter, setTempPath, setIsLoading } = plugInModel.getState();
  const projectInfoModel = { identify: '7', menu: 'device', name: 'Show', type: '' };
  plugInSetter({ tag: PlugInModelTag.projectTag, data: projectInfoModel });
  setTempPath('/exports');
  setIsLoading(true);
  const before = plugInModel.getState();
  expect(before).toMatchObject({ projectInfoModel, tempPath: '/exports' });

  plugInSetter({ tag: 'other', data: [] });
  expect(plugInModel.getState()).toBe(before);
  before.retSetModel();
  expect(plugInModel.getState()).toMatchObject({ ...PLUGIN_MODEL_DEFAULTS, tempPath: '/exports', isLoading: true });
});
