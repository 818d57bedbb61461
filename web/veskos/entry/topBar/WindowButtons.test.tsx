// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { splitLayoutStore } from '../../foundation/stores/splitLayout';
import { WindowButtons } from './WindowButtons';

test('beside the multiviewer the window cannot be maximized', () => {
  // An empty bridge is enough to have the buttons drawn, since a missing config does not count as
  // a tab.
  vi.stubGlobal('desktopBridge', {});
  // At half the available width the window does not fill the display, so maximize is offered
  // rather than restore.
  vi.stubGlobal('outerWidth', screen.availWidth / 2);
  onTestFinished(() => {
    cleanup();
    vi.unstubAllGlobals();
    splitLayoutStore.setState(splitLayoutStore.getInitialState(), true);
  });
  const { container } = render(<WindowButtons />);
  const listButtons = () => [...container.querySelectorAll('button')].map(({ id }) => id);
  expect(listButtons()).toEqual(['minimize', 'maximize', 'quit']);
  // Only the split layout changes here, so the lost button is due to it.
  act(() => splitLayoutStore.getState().setSplitLayoutSource({ mvr: true, companionSetting: false }));
  expect(listButtons()).toEqual(['minimize', 'quit']);
});
