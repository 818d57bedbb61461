// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ComponentProps, createRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { CabinetNetBackupPanel, type NetBackupForm } from './CabinetNetBackupPanel';

const OPTIONS = [
  { label: 'Main', value: 1 },
  { label: 'Backup', value: 2 },
];
const VALUES = { cabinetNetBackup: 1, cabinetNetBackupValidate: 2 };

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

type Props = ComponentProps<typeof CabinetNetBackupPanel>;

function showPanel(changes: Props = {}) {
  const refInstance = createRef<{ form: NetBackupForm }>();
  const onFormValuesChange = vi.fn();
  const draw = (more: Props) => (
    <CabinetNetBackupPanel
      refInstance={refInstance}
      onFormValuesChange={onFormValuesChange}
      initialValues={VALUES}
      cabinetNetBackupValidateOptions={OPTIONS}
      {...changes}
      {...more}
    />
  );
  const { rerender } = render(draw({}));
  return { refInstance, onFormValuesChange, change: (more: Props) => rerender(draw(more)) };
}

const getSwitch = () => screen.getByRole<HTMLButtonElement>('switch', { name: 'Port Backup' });
const findVerify = () => screen.queryByRole<HTMLInputElement>('combobox', { name: 'Backup Verify' });

test.each<[Props, [isSwitchDisabled: boolean, isVerifyDisabled: boolean | undefined]]>([
  [{}, [false, false]],
  [{ initialValues: { ...VALUES, cabinetNetBackup: 0 } }, [false, true]],
  [{ networkBackupSwitchDisabled: true }, [true, false]],
  [{ networkBackupDisabled: true }, [true, true]],
  [{ disabledAllFields: true }, [true, true]],
  [{ cabinetNetBackupValidateOptions: [] }, [false, undefined]],
])('with %o the switch and the verification are disabled: %o', (changes, disabled) => {
  showPanel(changes);
  expect([getSwitch().disabled, findVerify()?.disabled]).toEqual(disabled);
});

test('the owner hears of each change, and reads, writes and checks the fields', async () => {
  const { refInstance, onFormValuesChange, change } = showPanel();
  expect(onFormValuesChange.mock.calls).toEqual([[VALUES, VALUES]]);
  const form = refInstance.current?.form;
  fireEvent.click(getSwitch());
  expect(onFormValuesChange).toHaveBeenLastCalledWith({ cabinetNetBackup: 0 }, { ...VALUES, cabinetNetBackup: 0 });
  expect([findVerify()?.disabled, form?.getFieldsValue().cabinetNetBackupValidate]).toEqual([true, 2]);

  change({ initialValues: { ...VALUES } });
  expect(getSwitch().getAttribute('aria-checked')).toBe('false');
  change({ initialValues: { cabinetNetBackup: 1, cabinetNetBackupValidate: 1 } });
  expect([getSwitch().getAttribute('aria-checked'), findVerify()?.disabled]).toEqual(['true', false]);

  expect(await form?.validateFields()).toEqual({ cabinetNetBackup: 1, cabinetNetBackupValidate: 1 });
  act(() => form?.setFieldsValue({ cabinetNetBackupValidate: 7 }));
  await expect(form?.validateFields()).rejects.toThrow();
});
