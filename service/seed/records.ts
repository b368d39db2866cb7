// A few records of each form, so that lists and pickers have something to show.
import type { ListRow } from '@/server/records'
import { nextId, type World } from '../world.ts'

type Values = Record<string, unknown>

const PURCHASES = [
  ['地下室底板钢筋', '钢材', '螺纹钢', 'HRB400E-Φ20', '吨', 42, 3860],
  ['二层梁板混凝土', '商品混凝土', '商品混凝土', 'C30', '立方米', 180, 465],
  ['标准层模板周转', '木材', '覆膜模板', '1830×915', '张', 600, 52],
  ['管廊外墙防水', '五金', '防水卷材', 'SBS-4mm', '卷', 240, 215],
] as const

const picture = (sky: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><path d="M0 0h64v64H0z" fill="${sky}"/><path d="M0 54h64v10H0z" fill="#b9a98f"/><path d="M8 54V26h20v28zM32 54V36h14v18z" fill="#8a9bb3"/><path d="M52 54V10M30 14h30M36 14v9" stroke="#f08200" stroke-width="2"/></svg>`

export function seedRecords(world: World, companyId: string, userId: string): void {
  const fqr = world.users.find(({ id }) => id === userId)?.username

  function addFile(name: string, title: string, type: string, content: string): string {
    const [id, key] = [nextId(world), `flow/${companyId}/demo/${name}`]
    world.bucket.objects.set(key, {
      content: Buffer.from(content),
      type: type === 'png' ? 'image/svg+xml' : 'text/plain; charset=utf-8',
    })
    world.files.push({ id, key, url: key, title, type, userId, companyId })
    return id
  }

  function add(app_name: string, status: number, main: Values, tables: Record<string, ListRow[]> = {}): void {
    const ca_id =
      world.applications.find((held) => held.companyId === companyId && held.app_name === app_name)?.ca_id ??
      ''
    const project = world.projects.find((held) => held.companyId === companyId)
    const common = { fqr, faqirq: '2026-05-18', source_prj_name: project?.title, project_sn: project?.sn }
    for (const row of Object.values(tables).flat()) row.id = row.pk_id = nextId(world)
    world.records.unshift({
      id: nextId(world),
      ca_id,
      userId,
      status,
      main: { ...common, ...main },
      tables,
      editLogs: [],
    })
  }

  PURCHASES.forEach(([shiyou, leibie, cailiao, guige, danwei, count, price], index) => {
    const [shuliang, danjia, jine] = [count, price, count * price].map((amount) => amount.toFixed(2))
    const main = { shiyou, leibie, daohuoriqi: `2026-06-0${index + 1}`, caigouzonge: jine }
    add('采购申请', [100, 100, 10, 0][index] ?? 0, main, {
      mingxi: [{ cailiao, guige, danwei, shuliang, danjia, jine }],
    })
  })

  const zhaopian = ['#cfe3ff', '#ffe6c7'].map((sky, index) =>
    addFile(`site-${index + 1}.svg`, `现场${index + 1}`, 'png', picture(sky)),
  )
  add(
    '费用报销',
    100,
    { shiyou: '赴上海考察盾构设备', baoxiaojine: '1286.50', zhaopian },
    { feiyong: [{ leixing: '差旅费', riqi: '2026-05-12', jine: '1286.50' }] },
  )

  const wenjian = [addFile('contract.txt', '钢材采购合同', 'txt', '钢材采购合同（示例）')]
  add(
    '合同登记',
    100,
    {
      hetongmingcheng: '钢材采购合同',
      hetongbianhao: 'HT-2026-001',
      hetongjine: '162120.00',
      shuilv: '13',
      gongyingshang: '杭州宏达钢材有限公司',
      wenjian,
    },
    { qingdan: [] },
  )

  const didian = [
    { name: '浙江省', code: '330000' },
    { name: '杭州市', code: '330100' },
    { name: '余杭区', code: '330110' },
    '云杉路K2+300',
  ]
  add('施工日志', 100, {
    bianhao: 'RZ-001',
    riqi: '2026-05-18',
    tianqi: '晴',
    gongzhong: '钢筋工,木工',
    renshu: '36.00',
    jindu: '45',
    chanzhi: '86500.00',
    didian,
  })
}
