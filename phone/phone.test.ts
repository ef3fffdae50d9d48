// The settings against the sources of the plug-ins and of Capacitor's templates, since no build for a phone runs here.
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import plist from 'plist'
import { expect, onTestFinished, test } from 'vitest'
import { dependencies } from '../package.json'
import { finish } from './projects.ts'
import { infoPlist, oldest, privacyInfo } from './settings.ts'

/**
 * Paths are relative to the working directory, so the tests have to run from the project's root.
 */
const read = (file: string) => readFileSync(file, 'utf8')
/**
 * Sorted as well as rid of duplicates, so that two lists can be compared whatever their order in
 * the files.
 */
const unique = (texts: (string | undefined)[]) => [...new Set(texts)].sort()
/**
 * Collects what the first group of the pattern catches. The pattern needs the `g` flag, or
 * `matchAll` throws.
 */
const find = (text: string, words: RegExp) => unique([...text.matchAll(words)].map(([, word]) => word))

/**
 * A dependency counts as a plug-in if it brings an Android build file; libraries for the web alone
 * drop out.
 */
const plugins = Object.keys(dependencies)
  .map(name => `node_modules/${name}`)
  .filter(folder => existsSync(`${folder}/android/build.gradle`))

/** All that the plug-ins have in files of these names. */
const sources = (names: RegExp) =>
  plugins
    .flatMap(folder => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => `${folder}/${file}`))
    .filter(file => names.test(file) && !/\/(Tests|test|dist)\//.test(file))
    .map(read)
    .join('\n')

const manifest = read('phone/android/AndroidManifest.xml')

test('Android grants what the plug-ins ask for', () => {
  const all = manifest + sources(/AndroidManifest\.xml$/)
  // An entry with `tools:node="remove"` also matches the pattern for granted permissions, so its
  // name has to be taken out again, even where a plug-in's manifest grants it.
  const removed = find(manifest, /permission\.(\w+)" tools:node="remove"/g)
  const granted = find(all, /permission\.(\w+)"/g).filter(name => !removed.includes(name))
  const asked = find(sources(/\.(java|kt)$/), /(?:Manifest|android)\.permission\.([A-Z_]+)/g)
  // Proves that the search still finds something: an empty list would pass the comparison below.
  expect(asked).toContain('BLUETOOTH_SCAN')
  // What the app keeps lies in folders of its own, and the system's chooser hands over what the user picks.
  const others = /^(READ|WRITE)_(EXTERNAL_STORAGE|MEDIA_\w+)$/
  expect(asked.filter(name => !granted.includes(name) && !others.test(name!))).toEqual([])
})

test('an iPhone can say why it asks', () => {
  const asked = find(sources(/\.(swift|m)$|README\.md$/), /\b(NS\w+UsageDescription)\b/g)
  expect(asked).toContain('NSFaceIDUsageDescription')
  // Videos have sound, which no plug-in's description mentions.
  expect(Object.keys(infoPlist)).toEqual(expect.arrayContaining([...asked, 'NSMicrophoneUsageDescription']))
  // The plug-ins' READMEs name the kinds of system API whose use must be declared; the app's list
  // may hold more.
  const reasons = find(sources(/README\.md$/), /\b(NSPrivacyAccessedAPICategory\w+)/g)
  expect(privacyInfo.NSPrivacyAccessedAPITypes.map(one => one.NSPrivacyAccessedAPIType)).toEqual(
    expect.arrayContaining(reasons),
  )
})

test('the oldest systems are new enough for every plug-in, and the parts of Capacitor belong together', () => {
  // Takes the number at the end of each `minSdkVersion` line. The highest of them is the least
  // that the app may support.
  const android = find(sources(/android\/build\.gradle$/), /minSdkVersion.* (\d+)$/gm).map(Number)
  const ios = find(sources(/Package\.swift$/), /\.iOS\(\.v(\d+)\)/g).map(Number)
  expect(oldest.android).toBeGreaterThanOrEqual(Math.max(...android))
  expect(parseFloat(oldest.ios)).toBeGreaterThanOrEqual(Math.max(...ios))
  const versions = ['core', 'cli', 'android', 'ios'].map(
    part => JSON.parse(read(`node_modules/@capacitor/${part}/package.json`)).version,
  )
  // Cuts off the last number, so 7.1.2 and 7.1.5 agree, while 7.2.0 beside them fails.
  expect(unique(versions.map(version => version.replace(/\.\d+$/, '')))).toHaveLength(1)
})

test('what the manifest names is there', () => {
  const classes = find(manifest, /android:name="((?:\w+\.)+\w+Activity)"/g)
  expect(classes).toHaveLength(1)
  // Turns a class name into its path: `a.b.PayActivity` is sought as `/a/b/PayActivity.java` among
  // the plug-ins.
  for (const name of classes)
    expect(sources(new RegExp(`/${name!.replaceAll('.', '/')}\\.java$`))).toContain('public class')
  const resources = readdirSync('phone/android/res', { recursive: true, encoding: 'utf8' })
  const texts = [
    manifest,
    ...resources.filter(file => file.endsWith('.xml')).map(file => read(`phone/android/res/${file}`)),
  ]
  for (const name of find(texts.join(), /"@((?:drawable|mipmap|xml)\/\w+)"/g)) {
    const [kind, file] = name!.split('/')
    expect(
      resources.some(one => one.startsWith(kind!) && one.endsWith(`/${file}.xml`)),
      name,
    ).toBe(true)
  }
})

// No Swift is compiled here, so the lines it relies on are looked up as text. An upgrade that
// renames one of them fails here.
test('Capacitor still has what our Swift code takes hold of', () => {
  const capacitor = 'node_modules/@capacitor/ios/Capacitor/Capacitor'
  const controller = read(`${capacitor}/CAPBridgeViewController.swift`)
  expect(controller).toContain('open func capacitorDidLoad()')
  expect(controller).toContain('aWebView.navigationDelegate = delegationHandler')
  const handler = read(`${capacitor}/WebViewDelegationHandler.swift`)
  expect(handler).toContain('handlerName = "bridge"')
  expect(handler).toContain('contentController.add(self, name: handlerName)')
  expect(sources(/WechatPlugin\.swift$/)).toContain('"capacitorContinueUserActivity"')
})

test("Capacitor's templates still take what is laid over them", () => {
  const folder = mkdtempSync(join(tmpdir(), 'phone-'))
  // Registered before anything is unpacked, so the folder goes even when a later step fails.
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const unpack = (template: string) => {
    mkdirSync(join(folder, template))
    execFileSync('tar', ['xzf', `node_modules/@capacitor/cli/assets/${template}.tar.gz`, '-C', join(folder, template)])
    return join(folder, template)
  }

  const android = unpack('android-template')
  finish.android(android)
  const activity = /android:configChanges="([^"]+)"/
  const [, ours = ''] = activity.exec(manifest) ?? []
  const [, theirs = ''] = activity.exec(read(`${android}/app/src/main/AndroidManifest.xml`)) ?? []
  // Our activity must list each change that the template's does, and may list more.
  expect(ours.split('|')).toEqual(expect.arrayContaining(theirs.split('|')))

  const ios = unpack('ios-spm-template')
  finish.ios(ios)
  // The launch screen is checked beside our own entries, to see that they join the template's and
  // don't replace them.
  expect(plist.parse(read(`${ios}/App/App/Info.plist`))).toMatchObject({
    UILaunchStoryboardName: 'LaunchScreen',
    ...infoPlist,
  })
  const project = read(`${ios}/App/App.xcodeproj/project.pbxproj`)
  const ids = [...project.matchAll(/^\t\t([0-9A-F]{24}) .*= \{/gm)].map(([, id]) => id)
  // No object of the project file may be defined twice, and by the next line each id mentioned
  // anywhere must have a definition.
  expect(unique(ids)).toHaveLength(ids.length)
  expect(find(project, /\b([0-9A-F]{24})\b/g)).toEqual(unique(ids))
  expect(project.match(/IPHONEOS_DEPLOYMENT_TARGET/g)).toHaveLength(2)
})
