import { afterEach, expect, test, vi } from 'vitest';
import kinds from '../../../public/app/assets/skills/kinds.json';
import { all, byKind, catalogMeta, kindsSummary, loadCatalog, search } from './catalog';
import { catalogFile } from './catalog-file';

const shipped = () => catalogFile(kinds, 1024);
const serve = (body: unknown, status = 200) =>
  vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(JSON.stringify(body), { status }));

afterEach(() => {
  vi.restoreAllMocks();
});

test('nothing is told of the catalogue before it has come', async () => {
  expect(catalogMeta()).toBeNull();
  expect(() => all()).toThrow('الكتالوج لم يُحمَّل بعد');
  serve({}, 503);
  await expect(loadCatalog()).rejects.toThrow('(HTTP 503)');
});

test('the shipped definitions are whole, in order, and all different', async () => {
  serve(shipped());
  expect((await loadCatalog()).excludedCount).toBe(0);
  const skills = all();
  const ids = skills.map(({ id }) => id);
  expect(ids).toHaveLength(516);
  expect(ids).toEqual([...new Set(ids)].sort());
  expect(new Set(skills.map(({ name }) => name)).size).toBe(516);
  expect(skills.filter(({ section }) => section === null)).toHaveLength(16);
  const inSection = (number: number) => skills.filter(({ section }) => section === number).length;
  expect([1, 7, 8, 11, 12].map(inSection)).toEqual([42, 42, 41, 41, 42]);
  for (const { id, name, description, kind, section } of skills) {
    expect(name.length, id).toBeGreaterThanOrEqual(13);
    expect(name.length, id).toBeLessThanOrEqual(56);
    expect(description.length, id).toBeGreaterThanOrEqual(52);
    expect(description.length, id).toBeLessThanOrEqual(107);
    if (section) expect(id).toMatch(new RegExp(`^sec-\\d\\d-\\d\\d-${kind}$`));
  }

  const summary = kindsSummary();
  expect(summary).toHaveLength(45);
  for (const { kind, count, exampleName } of summary) {
    expect([byKind(kind).length, byKind(kind)[0]?.name]).toEqual([count, exampleName]);
  }
  expect(search(' SITE-USE ')).toEqual(byKind('site-use'));
  expect(search('')).toHaveLength(516);
});

test('a definition is never installed, and a forbidden one never shown', async () => {
  serve({
    kinds: { 'data-export': { count: 1, exampleName: 'x' } },
    skills: [
      { id: 'a', name: '', installed: true, installStatus: 'مثبتة' },
      { id: 'b', kind: 'data-export' },
    ],
  });
  expect(await loadCatalog()).toMatchObject({ excludedCount: 1, meta: {} });
  expect(all()).toEqual([
    {
      id: 'a',
      name: 'a',
      description: '',
      kind: '',
      section: null,
      version: '1.0.0',
      permissions: [],
      installed: false,
      installStatus: 'غير مثبتة بعد',
    },
  ]);
  expect(kindsSummary()).toHaveLength(1);
  expect(byKind('data-export')).toEqual([]);
});
