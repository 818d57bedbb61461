import { expect, test } from 'vitest';
import { startLivePage } from '../../../../../tests/support/livePage';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import { cabinetModelsAtom, changeCabinetModel, loadCabinetModels } from './cabinetModel';

const sn = 'SIM25116A';

test('only the selected cabinets get another model, and those that do not take it are told', async () => {
  const { service, toasts } = await startLivePage();
  await loadCabinetModels();
  const change = async (type: CabinetLibraryKind) => {
    const entry = cabinetModelsAtom.get().find((one) => one.sn === sn && one.type === type);
    await changeCabinetModel(entry ?? expect.unreachable(), [{ sn, cabinetID: 1002 }]);
    const versions = service.state.devices[sn]?.cabinetList.slice(0, 3).map(({ version }) => version);
    return [versions, toasts.at(-1)];
  };
  const versions = ['V1.2.0', 'V1.3.0', 'V1.2.0'];
  expect(await change(CabinetLibraryKind.BCP)).toEqual([versions, expect.stringMatching(/^1 .* 0 /)]);
  expect(await change(CabinetLibraryKind.RCFGX)).toEqual([versions, expect.stringMatching(/^0 .* 1 /)]);
});
