import { vi } from 'vitest';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';
import { WALL_ACTS, WALL_DEVICE, WALL_MOMENTS, WALL_VIEWS } from '../../../../tests/support/lostAnswers/wallActs';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(WALL_ACTS, { others: [WALL_DEVICE], views: WALL_VIEWS, moments: WALL_MOMENTS });
