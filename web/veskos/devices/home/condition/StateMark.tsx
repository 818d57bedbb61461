import type { ReactNode } from 'react';
import type { DeviceCondition } from './deviceCondition';
import './condition.css';

export type Tone = 'good' | 'active' | 'attention' | 'error' | 'quiet';

export const CONDITION_TONES: Readonly<Record<DeviceCondition, Tone>> = {
  unknown: 'quiet',
  offline: 'quiet',
  invalid: 'error',
  busy: 'attention',
  needsLogin: 'attention',
  failed: 'error',
  silent: 'error',
  waiting: 'active',
  loading: 'active',
  online: 'good',
};

/** A coloured dot before the words that say the same. */
export function StateMark({ tone, title, children }: { tone: Tone; title?: string; children: ReactNode }) {
  return (
    <span className="state" data-tone={tone} title={title}>
      {children}
    </span>
  );
}
