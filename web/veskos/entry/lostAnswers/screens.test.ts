import { vi } from 'vitest';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';
import { SCREEN_ACTS, SCREEN_MOMENTS, SCREEN_VIEWS } from '../../../../tests/support/lostAnswers/screenActs';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(SCREEN_ACTS, { views: SCREEN_VIEWS, moments: SCREEN_MOMENTS });
