// The functions that an editor offers for the keys, knobs and faders of a model, in groups.
import { ConsoleKeyCode, ConsoleFunctionType as Type } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, type ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { formatMessage } from '../../foundation/messages/lookup';
import { MIDI_FUNCTION_TABLE } from '../../sync/binding/midiFunctions';
import { buildFunctionGroups, type FunctionGroup } from '../areas/functionGroups';
import { FUNCTION_TYPE_NUMBERS, PARAM_ADJUSTMENT_FUNCTION_TYPES } from '../constants';
import { getKeyDefinitionsForModel } from '../keys/definitions';
import { CustomConfigStore } from '../stores/customConfigStore';

const MINI_GROUPS: readonly Type[] = [Type.system, Type.layerEdit];

/**
 * Finds the place of a group. The service has the functions of layers under the name of a group that keys do not have.
 */
const placeOf = ({ type }: FunctionGroup) =>
  FUNCTION_TYPE_NUMBERS[type === Type.layerEdit ? Type.layer : type] ?? Number.MAX_VALUE;
const inOrder = (groups: FunctionGroup[]) => groups.sort((a, b) => placeOf(a) - placeOf(b));

const nameModel = (model: ConsoleDeviceModel) => ConsoleDeviceModel[model] as ConsoleType;

/**
 * Loads the functions of keys. A macro can be made on any key, although most functions of its group cannot be replaced.
 */
export function loadCustomKeyFunctions(model: ConsoleDeviceModel): void {
  const entries = [...getKeyDefinitionsForModel(model)].filter(
    ([mode, { areaType, unsupportChange }]) =>
      areaType === CommandCategory.custom && (!unsupportChange || mode === ConsoleKeyCode.multipleOperations),
  );
  const groups = inOrder(buildFunctionGroups(entries, formatMessage, nameModel(model)));
  const isMini = model === ConsoleDeviceModel.orlanmini;
  CustomConfigStore.setState({
    funcPanelList: isMini ? groups.filter(({ type }) => MINI_GROUPS.includes(type)) : groups,
  });
}

/** Loads the functions of knobs and faders. A small console has none that change a parameter. */
export function loadControlEvents(model: ConsoleDeviceModel): void {
  const isMini = model === ConsoleDeviceModel.orlanmini;
  const entries = Object.entries(MIDI_FUNCTION_TABLE).filter(
    ([, { functionType }]) => !isMini || !PARAM_ADJUSTMENT_FUNCTION_TYPES.includes(functionType),
  );
  CustomConfigStore.setState({
    knokEvents: inOrder(buildFunctionGroups(entries, formatMessage, nameModel(model))),
  });
}
