// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { findToolObstacles } from '../../layers/placement/toolbarState';
import { ArrangeTools } from './ArrangeTools';

const OFFERED = {
  resetView: false,
  copy: false,
  mirror: false,
  brightness: false,
  nits: false,
  cmd: false,
  screenAudioSetting: false,
};

test.for([
  [OFFERED, ['Order', 'Align', 'Copy', 'Mirror Horizontally', 'Fill']],
  [{ ...OFFERED, mirror: true }, ['Order', 'Align', 'Copy', 'Fill']],
  [{ ...OFFERED, copy: true, mirror: true }, ['Order', 'Align', 'Fill']],
] as const)('where %j is hidden, layers are placed by %j', ([hidden, labels]) => {
  setPageLanguage(LocaleId.enUS);
  render(<ArrangeTools obstacles={findToolObstacles()} hidden={hidden} />, { wrapper: PageLanguageProvider });
  expect(screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))).toEqual(labels);
  cleanup();
});
