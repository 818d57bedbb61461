import { vi } from 'vitest';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';
import { VIEW_ACTS } from '../../../../tests/support/lostAnswers/viewActs';
import { WALL_DEVICE } from '../../../../tests/support/lostAnswers/wallActs';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(VIEW_ACTS, { others: [WALL_DEVICE] });
