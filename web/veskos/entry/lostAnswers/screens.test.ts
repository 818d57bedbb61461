import { vi } from 'vitest';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';
import { SCREEN_ACTS, SCREEN_MOMENTS, SCREEN_VIEWS } from '../../../../tests/support/lostAnswers/screenActs';
import { WALL_DEVICE } from '../../../../tests/support/lostAnswers/wallActs';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(SCREEN_ACTS, { others: [WALL_DEVICE], views: SCREEN_VIEWS, moments: SCREEN_MOMENTS });
