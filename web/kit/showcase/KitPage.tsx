import { Segmented, Select, Switch } from 'antd';
import { type ComponentType, useState } from 'react';
import { configureKit, KitComponentConfigProvider, useConfig } from '../config/providers';
import { SHARED_LANGUAGES } from '../config/sharedDictionaries';
import { THEMES, ThemeId } from '../theme/tokens';
import { type Choices, SIZES, writeChoices } from './choices';
import './kitPage.css';

interface KitPageProps {
  names: string[];
  sections: { name: string; Section: ComponentType }[];
  initial: Choices;
}

const THEME_OPTIONS = THEMES.map(({ key }) => ({ value: key, label: `${key} ${ThemeId[key]}` }));
const LOCALE_OPTIONS = SHARED_LANGUAGES.map(({ key, label }) => ({ value: key, label: `${label} ${key}` }));

export function KitPage({ names, sections, initial }: KitPageProps) {
  const { theme, locale, setGlobalTheme, setGlobalLocale } = useConfig();
  // Theme and language leave the address once they are switched, because the kit itself remembers them.
  const [choices, setChoices] = useState(initial);

  function choose(change: Choices): void {
    const next = { ...choices, ...change };
    setChoices(next);
    history.replaceState(null, '', writeChoices(next));
  }

  return (
    <div className="kit-page">
      <header>
        <h1>Component kit</h1>
        <Select
          aria-label="Theme"
          options={THEME_OPTIONS}
          virtual={false}
          value={theme}
          onChange={(next) => {
            setGlobalTheme(next);
            choose({ theme: undefined });
          }}
        />
        <Select
          aria-label="Language"
          options={LOCALE_OPTIONS}
          virtual={false}
          value={locale}
          onChange={(next) => {
            setGlobalLocale(next);
            choose({ locale: undefined });
          }}
        />
        <Segmented
          aria-label="Size"
          options={SIZES}
          value={choices.size ?? 'middle'}
          onChange={(size) => choose({ size })}
        />
        <label htmlFor="kit-page-touch">Touch console</label>
        <Switch
          id="kit-page-touch"
          checked={choices.touch}
          onChange={(isTouch) => {
            configureKit({ platform: isTouch ? 'console' : 'pc', isTouch });
            choose({ touch: isTouch || undefined });
          }}
        />
      </header>
      <nav>
        {[undefined, ...names].map((section) => (
          <a
            key={section ?? ''}
            href={writeChoices({ ...choices, section })}
            aria-current={section === choices.section ? 'page' : undefined}
          >
            {toTitle(section ?? 'everything')}
          </a>
        ))}
      </nav>
      <main>
        <KitComponentConfigProvider size={choices.size}>
          {sections.map(({ name, Section }) => (
            <section key={name} data-section={name}>
              <h2>{toTitle(name)}</h2>
              <Section />
            </section>
          ))}
        </KitComponentConfigProvider>
      </main>
    </div>
  );
}

const toTitle = (name: string) =>
  name.charAt(0).toUpperCase() + name.slice(1).replace(/[A-Z]/g, (capital) => ` ${capital.toLowerCase()}`);
