import { monthsBefore } from '../projects/seed.ts'
import { scribe } from '../projects/business.ts'
import { addFile, drawing } from '../records/seed.ts'
import { QINGLING } from '../../people.ts'
import { SECOND } from '../../../src/lib/time.ts'
import type { World } from '../../world.ts'

const LONG =
  '经现场复测，该处钢筋间距与图纸不符，局部偏差超过规范允许值，且保护层垫块缺失。请班组立即停止下道工序，按技术交底重新绑扎，自检合格后报监理复验，并附整改前后的照片。'

/** What, where, and with how many pictures; with an answer, it is mended. */
const FINDINGS: [kind: '质量' | '安全', problem: string, place: string, pictures: number, answer?: string][] =
  [
    ['质量', LONG, '3号楼二层梁板', 3],
    ['质量', '楼梯踏步高差过大', '3号楼东侧楼梯', 1],
    ['质量', '外墙保温板拼缝未填实', '5号楼北立面', 2],
    ['质量', '卫生间闭水试验渗漏', '5号楼 1102', 1],
    ['质量', '砌体灰缝不饱满', '2号楼六层', 0],
    ['质量', '预埋套管位置偏移', '地下室 B 区', 1],
    ['质量', '混凝土养护不及时', '1号楼屋面', 0],
    ['质量', '门窗框固定点不足', '2号楼三层', 1, `已逐樘补打固定点。${LONG}`],
    ['安全', '脚手架连墙件缺失', '5号楼西侧', 2],
    ['安全', '灭火器过期', '木工棚', 1, '已全部更换。'],
  ]

/** What the latest rounds of one site have found. */
export function seedFindings(world: World): void {
  const project = world.projects.filter(({ companyId }) => companyId === QINGLING)[1]
  if (!project) return
  const pages = scribe(world, project)
  FINDINGS.forEach(([leixing, wenti, buwei, pictures, answer], index) => {
    const date = monthsBefore(world, 1, 27 - index)
    const zhaopian = Array.from({ length: pictures }, (_, at) =>
      addFile(world, `${buwei}${at + 1}`, 'png', drawing(['#cfe3ff', '#ffe2c4', '#d8f0dc'][at] ?? '')),
    )
    const reply = answer && { create_time: Date.parse(date) / SECOND, reply_content: answer, reply_file: [] }
    pages.enter(
      '质量&安全',
      date,
      { wenti, buwei, leixing, dengji: '一般', zhaopian },
      reply ? { reply } : {},
    )
  })
  world.records.push(...pages.entered)
  world.records.sort((a, b) => b.createdAt - a.createdAt)
}
