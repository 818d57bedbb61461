// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { logger } from '../../foundation/logging/logger';
import { toggleDeveloperMode, useOptSwitch } from './optSwitch';

const project = vi.hoisted(() => ({ id: 'A' }));
vi.mock('../../foundation/logging/logger');
vi.mock('../../foundation/stores/readDeviceSections', () => ({ getCurrentProjectId: () => project.id }));

test('each project has its own developer switch, which all its panels and windows follow', () => {
  const { result } = renderHook(useOptSwitch);
  expect(result.current.isDeveloperMode).toBe(false);
  act(toggleDeveloperMode);
  expect(result.current.isDeveloperMode).toBe(true);
  project.id = 'B';
  expect(renderHook(useOptSwitch).result.current.isDeveloperMode).toBe(false);

  project.id = 'A';
  localStorage.setItem('optSwitch', '{"A":false}');
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'optSwitch' })));
  expect(result.current.isDeveloperMode).toBe(false);
  localStorage.setItem('optSwitch', 'no record');
  expect(renderHook(useOptSwitch).result.current.isDeveloperMode).toBe(false);
  expect(logger.error).toHaveBeenCalledWith('解析 optSwitch 失败', expect.anything());
});
