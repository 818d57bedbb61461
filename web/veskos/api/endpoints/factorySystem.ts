// The requests of the factory's own system, to which the test tool belongs.
import { isRecord } from '../../../common/isRecord';
import { factorySystemClient } from '../client/httpClients';

/** The answer of the factory's system. An `unreachable` one may answer later, and a refusal has its reason. */
export type FactoryAnswer = { outcome: 'accepted' } | { outcome: 'refused' | 'unreachable'; reason: string };

async function post(path: string, body: object): Promise<FactoryAnswer> {
  try {
    const reply = await factorySystemClient.request({ method: 'POST', path, body });
    if (!isRecord(reply)) return { outcome: 'unreachable', reason: 'unreadable answer' };
    return reply.code === 0 ? { outcome: 'accepted' } : { outcome: 'refused', reason: String(reply.message ?? '') };
  } catch (error) {
    return { outcome: 'unreachable', reason: error instanceof Error ? error.message : String(error) };
  }
}

export const postFactoryLogin = (login: object) => post('login', login);
export const postFactoryResults = (results: object) => post('results', results);
