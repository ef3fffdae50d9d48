// Reads from the types of all endpoints what their requests and replies hold, and writes it down as data: see `Wire`.
// The types are gone once the app runs, and saying the same again at a thousand endpoints would soon be wrong.
import { relative, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import ts from 'typescript'
import { parsePath } from '../src/core/endpoint'
import type { Kind, Wire } from '../src/core/request/wire'
import { endpointFiles } from './endpointFiles.ts'
import { keep } from './wire.ts'

const { TypeFlags, SymbolFlags } = ts

async function readTypes(): Promise<{ wire: Wire; sources: string[] }> {
  const files = endpointFiles('.')
  const program = ts.createProgram(files, {
    target: ts.ScriptTarget.ESNext,
    module: ts.ModuleKind.ESNext,
    moduleResolution: ts.ModuleResolutionKind.Bundler,
    lib: ['lib.es2023.d.ts'],
    types: [],
    strict: true,
    noEmit: true,
    skipLibCheck: true,
    allowImportingTsExtensions: true,
    paths: { '@/*': ['./src/*'] },
  })
  const checker = program.getTypeChecker()
  const records: Wire['records'] = []

  /** As written in an interface, or in the blank record that a type was taken from: `'' as Day`. */
  function declaredType(node: ts.Node): string {
    if (ts.isPropertySignature(node)) return node.type?.getText() ?? ''
    return ts.isPropertyAssignment(node) && ts.isAsExpression(node.initializer) ? node.initializer.type.getText() : ''
  }
  const known = new Map<string, number>()

  /** Alternatives are taken together: a record may be any of them. */
  function kindOf(types: readonly ts.Type[], declared = ''): Kind {
    const parts = types
      .flatMap(type => (type.isUnion() ? type.types : [type]))
      .filter(({ flags }) => !(flags & (TypeFlags.Undefined | TypeFlags.Null | TypeFlags.Void)))
    const lists = parts.filter(type => checker.isArrayType(type) || checker.isTupleType(type))
    // Some answers are a list or a page, or a record or a plain value: whoever asks finds out.
    if (lists.length > 0 && lists.length < parts.length) return 'other'
    if (lists.length > 0) {
      return [
        kindOf(
          lists.flatMap(list => checker.getTypeArguments(list as ts.TypeReference)),
          declared,
        ),
      ]
    }
    const objects = parts.filter(
      type => type.flags & (TypeFlags.Object | TypeFlags.Intersection) && type.symbol?.name !== 'Date',
    )
    if (objects.length > 0) return objects.length < parts.length ? 'other' : recordOf(objects)
    if (/\bStamp\b/.test(declared)) return 'stamp'
    if (/\bDay\b/.test(declared)) return 'day'
    if (parts.length === 0) return 'other'
    if (parts.every(({ flags }) => flags & TypeFlags.StringLike)) return 'text'
    if (parts.every(part => part.isNumberLiteral() && [0, 1].includes(part.value))) return 'flag'
    // An empty text stands for no number.
    const plain = parts.filter(part => !(part.isStringLiteral() && part.value === ''))
    const numbers = plain.filter(({ flags }) => flags & TypeFlags.NumberLike)
    if (numbers.length === plain.length) return 'number'
    const isFlag =
      numbers.length > 0 && plain.every(({ flags }) => flags & (TypeFlags.NumberLike | TypeFlags.BooleanLike))
    return isFlag ? 'flag' : 'other'
  }

  function recordOf(types: readonly ts.Type[]): Kind {
    const key = types.map(type => (type as ts.Type & { id: number }).id).join()
    const before = known.get(key)
    if (before !== undefined) return before
    const index = records.push({}) - 1
    known.set(key, index)
    const fields = new Map<string, ts.Symbol[]>()
    for (const field of types.flatMap(type => checker.getPropertiesOfType(type))) {
      fields.set(field.name, [...(fields.get(field.name) ?? []), field])
    }
    for (const [name, symbols] of fields) {
      const declared = symbols.flatMap(({ declarations = [] }) => declarations)
      const text = declared.map(declaredType).join()
      const kinds = symbols.map(symbol => checker.getTypeOfSymbol(symbol))
      const isOpen = (symbol: ts.Symbol, index: number) =>
        symbol.flags & SymbolFlags.Optional || checker.getNonNullableType(kinds[index]!) !== kinds[index]
      records[index]![symbols.every(isOpen) ? `${name}?` : name] = kindOf(kinds, text)
    }
    const others = types.flatMap(type => checker.getIndexInfosOfType(type).map(({ type }) => type))
    if (fields.size === 0 || others.length > 0) records[index]!['*?'] = kindOf(others)
    return index
  }

  const wire: Wire = { records, replies: {}, queries: {} }

  /** Endpoints are exported one by one or as tables of twins; only a value knows its path, only its type the rest. */
  function collect(value: unknown, type: ts.Type, at: ts.Node): void {
    if (typeof value === 'function' && 'path' in value) {
      const [query, reply] = checker.getTypeArguments(type as ts.TypeReference)
      const { base } = parsePath(value.path as string)
      wire.queries[base] = kindOf([query!])
      wire.replies[base] = kindOf([reply!])
    } else if (typeof value === 'object' && value) {
      for (const [name, inner] of Object.entries(value)) {
        const field = checker.getPropertyOfType(type, name)
        const innerType = field
          ? checker.getTypeOfSymbolAtLocation(field, at)
          : checker.getIndexTypeOfType(type, ts.IndexKind.String)
        if (innerType) collect(inner, checker.getNonNullableType(innerType), at)
      }
    }
  }

  for (const file of files) {
    const source = program.getSourceFile(file)!
    const values = (await import(pathToFileURL(resolve(file)).href)) as Record<string, unknown>
    const module = checker.getSymbolAtLocation(source)
    for (const one of module ? checker.getExportsOfModule(module) : []) {
      collect(values[one.name], checker.getTypeOfSymbolAtLocation(one, source), source)
    }
  }
  const sources = program
    .getSourceFiles()
    .map(({ fileName }) => relative('.', fileName))
    .filter(name => !name.includes('node_modules'))
  // What was read by an older version of this file is out of date too.
  return { wire, sources: [...sources, relative('.', import.meta.filename)] }
}

const { wire, sources } = await readTypes()
keep(wire, sources)
