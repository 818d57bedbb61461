import { type ComponentType, StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { configureKit, SharedConfigProvider } from '../config/providers';
import { ThemeId, themeChoice } from '../theme/tokens';
import { readChoices } from './choices';
import { KitPage } from './KitPage';

// The sections, each the default export of a file in this folder.
const loaders = Object.entries(import.meta.glob<ComponentType>('./sections/*.tsx', { import: 'default' })).map(
  ([path, load]) => ({ name: path.slice('./sections/'.length, -'.tsx'.length), load }),
);

const choices = readChoices(location.search);
const sections = await Promise.all(
  loaders
    .filter(({ name }) => name === (choices.section ?? name))
    .map(async ({ name, load }) => ({ name, Section: await load() })),
);

configureKit({ platform: choices.touch ? 'console' : 'pc', isTouch: choices.touch ?? false });
createRoot(document.getElementById('root') ?? document.body).render(
  <StrictMode>
    <SharedConfigProvider theme={choices.theme ?? themeChoice.get() ?? ThemeId.gray} locale={choices.locale}>
      <KitPage names={loaders.map(({ name }) => name)} sections={sections} initial={choices} />
    </SharedConfigProvider>
  </StrictMode>,
);
