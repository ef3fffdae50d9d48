/*
 * Checks how what was filled into a template's empty places is remembered and passed on, and who
 * gets to see a document's file. Navigation, requests and rights are mocked, so `open` plays the
 * user who fills in the places, and its recorded arguments show what the screen began with. The
 * memory under test belongs to the module and lasts from one test to the next, so the tests use
 * contract ids of their own.
 */
import { expect, test, vi } from 'vitest'
import { open } from '@/core/navigation'
import { hasMark } from '@/core/session'
import { asForApproval, draftFillIn, fillCustomContents, previewDocument } from './documents'

// The id is half of the key under which drafts are remembered, so all drafts here with the same
// template share one entry.
vi.mock('@/core/navigation', () => ({ open: vi.fn(), topScreen: { value: { id: 'form' } } }))
vi.mock('@/core/request', () => ({ okReply: (reply: unknown) => reply }))
vi.mock('@/core/feedback', () => ({ toast: vi.fn(), withLoading: (reply: unknown) => reply }))
vi.mock('@/core/session', () => ({ hasMark: vi.fn(() => true) }))
vi.mock('@/components/overlay/dialogs', () => ({ openPopup: vi.fn() }))
vi.mock('@/components/media/share', () => ({ viewerLink: (link: string) => link }))
vi.mock('@/components/media/ActionList.vue', () => ({ default: {} }))
// Can be empty because each document previewed here brings its `templateId`, so no template is
// ever asked for.
vi.mock('./templates', () => ({}))
// Says that there are places to fill in; otherwise the screen would never open.
vi.mock('../api', () => ({ checkTemplateCustomFields: () => ({ data: true }) }))

test('each template of a contract begins with what was filled in for it last', async () => {
  // Any text that isn't empty will do: without one, filling in stops before the screen opens.
  const preview = vi.fn().mockResolvedValue({ data: '@@{}@@' })
  const contents = (text: string) => ({ customContentList: [text] })
  async function fill(contractId: string, templateId: string) {
    vi.mocked(open).mockResolvedValueOnce(contents(`${contractId} ${templateId}`) as never)
    await fillCustomContents({ contractId, preview }, templateId)
    // The third argument is the screen's input, whose `contents` are what the user finds already
    // filled in.
    const [, , input] = vi.mocked(open).mock.lastCall as unknown as [string, object, { contents?: object }]
    return input.contents
  }
  expect([await fill('c1', 'a'), await fill('c1', 'b'), await fill('c2', 'a')]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
  // The second round finds what the first left under `c1/a` and `c1/b`; a key of the contract
  // alone would bring b's contents to a.
  expect([await fill('c1', 'a'), await fill('c1', 'b')]).toEqual([contents('c1 a'), contents('c1 b')])
})

test('what was filled in for an earlier draft is shown again before it goes out with the next', async () => {
  const contents = (text: string) => ({ customContentList: [text] }) as never
  const draft = () => draftFillIn<void>('a', vi.fn().mockResolvedValue({ data: '@@{}@@' }))
  const first = draft()
  // Two answers for two openings: `first.again()` takes the former, the second draft the present
  // one.
  vi.mocked(open).mockResolvedValueOnce(contents('former')).mockResolvedValueOnce(contents('present'))
  await first.again()
  // Answered from the draft itself. Had it opened the screen again, it would have used up the
  // second answer.
  expect(await first.once()).toMatchObject(contents('former'))
  // A new draft hasn't been seen by the user yet, so even `once` opens the screen, beginning with
  // the former contents.
  expect(await draft().once()).toMatchObject(contents('present'))
  expect(vi.mocked(open).mock.lastCall).toMatchObject([{}, {}, { contents: contents('former') }])
})

test('whoever only reads a contract sees it in its own template, with what was filled in', async () => {
  const preview = vi.fn().mockResolvedValue({ data: 'file' })
  const agreed = { customContentList: ['可养宠物'] } as never
  const stored = () => Promise.resolve(agreed)
  await previewDocument({ contractId: 'c3', preview, deptId: 'd', type: 1, templateId: 'own', isFixed: true, stored })
  // Exactly one request, without `isHtml`: the text to fill in is never fetched.
  expect(preview.mock.calls).toEqual([
    [{ contractId: 'c3', templateId: 'own', customParamList: JSON.stringify(agreed) }],
  ])
})

test('whoever decides on an electronic contract reads it without the right to preview', async () => {
  const preview = vi.fn().mockResolvedValue({ data: 'file' })
  const document = { contractId: 'c4', preview, deptId: 'd', type: 1, templateId: 'own', isFixed: true } as const
  // Stays in force for the rest of the file, so a test added below would start without rights.
  vi.mocked(hasMark).mockReturnValue(false)
  const mark = 'mk_contract_owner_yldy'
  await previewDocument({ ...document, mark })
  // Paper keeps its `mark` even for approval, so this is turned away like the plain preview before
  // it.
  await previewDocument(asForApproval({ ...document, mark, isPaper: true }))
  expect(preview).not.toHaveBeenCalled()
  // Here the `mark` is dropped. Nothing is `stored`, which gives empty fields rather than
  // undefined, so the preview goes ahead.
  await previewDocument(asForApproval({ ...document, mark }))
  expect(preview).toHaveBeenCalledOnce()
})
